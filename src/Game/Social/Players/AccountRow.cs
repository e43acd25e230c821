namespace Hopreel.Game.Social.Players;

/// <summary>Who plays, at the top of the settings: his face and his name. A tap opens his page.</summary>
sealed class AccountRow : Button
{
    const float FaceSide = 88, RowHeight = 122;

    readonly PlayerIcon face = new(FaceSide);
    readonly Caption name = new();

    public AccountRow()
    {
        (Name, Width, Height) = ("Account", PopupPanel.ContentWidth, RowHeight);
        Add(new KitRow(PopupPanel.ContentWidth, RowHeight) { Children = [face, name, new Space(), new KitIcon("icons/edit", 66)] });
        Clicked += UIUserProfilePopup.OpenOwn;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        var own = OwnProfile.Instance!;
        own.Changed += Show;
        WhenDestroyed(() => own.Changed -= Show);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Show();
    }

    void Show()
    {
        var profile = OwnProfile.Instance!.Profile;
        face.Show(profile.usertag);
        name.Say(() => profile.nick == "" ? Language.Get("SettingsWindow.Nameless") : profile.Called);
    }
}
