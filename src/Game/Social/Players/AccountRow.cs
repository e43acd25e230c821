using Hopreel.Game.Social.Network;

namespace Hopreel.Game.Social.Players;

/// <summary>Who plays, at the top of the settings: his face and his name. A tap leads to the guest book.</summary>
sealed class AccountRow : Button
{
    const float FaceSide = 88;

    readonly PlayerIcon face = new(FaceSide);
    readonly Caption name = new();

    public AccountRow()
    {
        (Name, Width, Height) = ("Account", PopupPanel.ContentWidth, 122);
        Add(new KitRow(PopupPanel.ContentWidth, 122) { Children = [face, name, new Space(), new KitIcon("icons/edit", 66)] });
        Clicked += () => UIMainController.Open<UIGuestBookPopup>();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        face.Show(OwnProfile.Instance!.Profile.usertag);
        name.Say(() => OwnProfile.Instance!.Profile.nick is not "" and var nick ? nick : Language.Get("SettingsWindow.Nameless"));
    }
}
