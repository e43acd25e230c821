namespace Hopreel.Game.Social.Players;

/// <summary>Who plays, at the top of the settings: his face and his name. A tap opens his page, and one on his face offers others.</summary>
sealed class AccountRow : Button
{
    const float FaceSide = 88, RowHeight = 122, NameWidth = 470, NameHeight = 48;

    public AccountRow()
    {
        (Name, Width, Height) = ("Account", PopupPanel.ContentWidth, RowHeight);
        var name = new Caption { Width = NameWidth, Height = NameHeight, Align = Anchor.Left };
        var face = new Button { Name = "Face", Size = new(FaceSide), WhenClicked = () => UIMainController.Open<UIFacesPopup>() };
        face.Add(new PlayerAvatarUI(FaceSide)
        {
            Shown = player =>
            {
                name.Say(() => player.Called);
                face.Touchable = UIFacesPopup.IsFor(player);
            },
        });
        Add(new KitRow(PopupPanel.ContentWidth, RowHeight) { Children = [face, name, new KitIcon("icons/edit", 66)] });
        Clicked += UIUserProfilePopup.OpenOwn;
    }
}
