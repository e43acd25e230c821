/*
 * Builds a row that gets its content through its avatar picture: when that reports a player, a
 * callback sets the name and decides whether the face can be changed. The face is a button nested
 * in the row, which is itself a button, so each has its own tap action.
 */
namespace Hopreel.Game.Social.Players;

/// <summary>The player's own face and name at the top of the settings. A tap opens their profile; a tap on the face lets them choose another one.</summary>
sealed class AccountRow : Button
{
    const float FaceSide = 136,
        PencilSide = 50,
        PlateSide = 76,
        RowHeight = 170,
        NameWidth = 420,
        NameHeight = 48;

    public AccountRow()
    {
        (Name, Width, Height) = ("Account", PopupPanel.ContentWidth, RowHeight);
        // Has no text until the avatar picture below first reports a player.
        var name = new Caption
        {
            Width = NameWidth,
            Height = NameHeight,
            Align = Anchor.Left,
        };
        var face = new Button
        {
            Name = "Face",
            Size = new(FaceSide),
            WhenClicked = () => UIMainController.Open<UIFacesPopup>(),
        };
        var pencil = new Image("kit/button-round")
        {
            Anchor = Anchor.BottomRight,
            Position = new(-14, 22),
            Size = new(PlateSide),
            Children = [new KitIcon("icons/edit", PencilSide) { Y = 5 }],
        };
        face.Add(
            new PlayerAvatarUI(FaceSide)
            {
                WhenChanged = player =>
                {
                    name.SetText(() => player.DisplayName);
                    // One condition sets both, so the pencil shows only while a tap on the face
                    // can open the choice of faces.
                    face.Touchable = pencil.Active = UIFacesPopup.CanChangeFaceOf(player);
                },
            }
        );
        face.Add(pencil);
        Add(new KitRow(PopupPanel.ContentWidth, RowHeight) { Children = [face, name, new KitIcon("icons/profile", 74)] });
        Clicked += UIUserProfilePopup.OpenOwn;
    }
}
