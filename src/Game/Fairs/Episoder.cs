using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Guests;

namespace Hopreel.Game.Fairs;

/// <summary>
/// A row in the list of fairs (the game's maps). Shows the fair, with its guest looking over the lower edge of the row. Beside them is a button
/// to travel there or to open the fair, a bar with the stars that the player has and needs for that, or a note that the player is already there.
/// </summary>
sealed class Episoder : KitRow
{
    const float RowHeight = 150,
        IconSide = 110,
        NameWidth = 236,
        ButtonWidth = 230,
        StarSide = 74,
        SideMargin = 24;

    const float SceneWidth = 190,
        GuestWidth = 136,
        GuestHeight = 122,
        GuestX = 36,
        GuestY = -1;

    /// <param name="closeList">Closes the list before the player travels.</param>
    public Episoder(AreaData area, Action closeList)
        : base(PopupPanel.ContentWidth, RowHeight)
    {
        bool isHere = area == AreaController.GetCurrentAreaData(),
            isNext = area == AreaController.GetNextAreaData();
        (Name, IsHighlighted) = (area.Name, isHere);
        (Gap, Padding) = (18, Padding with { Left = SideMargin, Right = SideMargin });
        var scene = Add(
            new SceneObject("Scene")
            {
                Width = SceneWidth,
                Height = IconSide,
                Children = [new KitIcon(area.icon, IconSide) { X = (IconSide - SceneWidth) / 2 }],
            }
        );
        if (NPCPresetSettings.Current.GetValueOrDefault(area.Name) is { } guest)
            scene.Add(new GuestFace(guest, GuestWidth, GuestHeight) { X = GuestX, Y = GuestY });
        Add(
            new Caption(area.Name, Styles.Body with { Size = 37 })
            {
                Width = NameWidth,
                Wrap = true,
                Align = Anchor.Left,
            }
        );
        if (isHere)
            Add(new Caption("Fair.Here", Styles.Small with { Size = 34 }) { Width = ButtonWidth, Wrap = true });
        else if (!isNext)
            Add(Button(ButtonColour.Green, "Fair.Travel", () => AreaController.Travel(area)));
        else if (AreaController.IsStarChestFull())
            Add(Button(ButtonColour.Orange, "Fair.Open", UIEpisodeUnlockPopup.Open));
        else
        {
            // The star stands out of the bar's left end. Together they are as wide as a button, so that the star does not cover the fair's name.
            var bar = new KitBar(ButtonWidth - StarSide / 2, BarColour.Gold);
            bar.SetData(area.starNeeded, GameController.Instance.GetStars());
            bar.Add(new KitIcon("icons/stars", StarSide) { Anchor = Anchor.Left });
            Add(new Spacer(), bar);
        }

        KitSmallButton Button(ButtonColour colour, string textKey, Action go) =>
            new(colour, textKey, ButtonWidth)
            {
                WhenClicked = () =>
                {
                    closeList();
                    go();
                },
            };
    }
}
