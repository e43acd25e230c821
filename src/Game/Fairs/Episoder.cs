using Hopreel.Game.Ui.Map;

namespace Hopreel.Game.Fairs;

/// <summary>A fair in the list of all: the player is there, may go there, or sees how many stars it takes.</summary>
sealed class Episoder : KitRow
{
    const float RowHeight = 150, IconSide = 110, NameWidth = 280, ButtonWidth = 210;

    /// <param name="leave">Closes the list when he sets out.</param>
    public Episoder(AreaData area, Action leave) : base(PopupPanel.ContentWidth, RowHeight)
    {
        bool isHere = area == AreaController.GetCurrentAreaData(), isNext = area == AreaController.GetNextAreaData();
        (Name, IsOwn) = (area.Name, isHere);
        Add(new KitIcon(area.icon, IconSide), new Caption(area.Name) { Width = NameWidth, Wrap = true, Align = Anchor.Left });
        if (isHere) Add(new Caption("Fair.Here", Styles.Small with { Size = 34 }) { Width = ButtonWidth, Wrap = true });
        else if (!isNext) Add(Button(ButtonColour.Green, "Fair.Travel", () => AreaController.Travel(area)));
        else if (AreaController.IsStarChestFull()) Add(Button(ButtonColour.Orange, "Fair.Open", UIEpisodeUnlockPopup.Open));
        else
        {
            var bar = new KitBar(ButtonWidth, BarColour.Gold);
            bar.SetData(area.starNeeded, GameController.Instance!.GetStars());
            bar.Add(new KitIcon("icons/stars", 74) { Anchor = Anchor.Left });
            Add(bar);
        }

        KitSmallButton Button(ButtonColour colour, string textKey, Action go) => new(colour, textKey, ButtonWidth)
        {
            WhenClicked = () =>
            {
                leave();
                go();
            },
        };
    }
}
