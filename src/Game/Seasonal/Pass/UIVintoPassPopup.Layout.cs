/*
 * Builds the parts of the pass window: the season's picture, a head row, and a list with a row for
 * each step and the bank after them. Layout must run before ShowSeason and Refresh, which fill the
 * same parts with the season's look and the progress seen so far. The road and the traveller also
 * lie in the list, but at calculated positions that depend on the height and distance of the rows.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Seasonal.Pass;

public sealed partial class UIVintoPassPopup
{
    const float PanelY = -5,
        Edge = 70,
        PictureY = -18,
        SignY = -428,
        HeadY = 88,
        ListHeight = 764,
        RowGap = 14;
    const float PaperY = 62,
        PaperWidth = 926,
        PaperMargin = 12;
    const float TravellerSide = 124,
        TravellerRise = 90,
        Headroom = 62,
        HeadHeight = 106;

    /// <summary>
    /// Distance between the middles of neighbouring rows. The road's length and GetTravellerY
    /// depend on it, so it must match the real spacing in the list.
    /// </summary>
    const float StepLength = VintoPassRewardPanel.RowHeight + RowGap;

    readonly SeasonPicture picture = new()
    {
        Anchor = Anchor.Top,
        Pivot = new(.5f, 1),
        Y = PictureY,
    };
    readonly KitList list = new(VintoPassRewardPanel.RowWidth, ListHeight);
    /// <summary>
    /// The index is the step, from 0. The count comes from the settings when the window is
    /// constructed, and Refresh then uses it as the number of steps.
    /// </summary>
    readonly VintoPassRewardPanel[] rows = [.. Enumerable.Range(0, VintoPassPresetSettings.Current.steps.Count).Select(step => new VintoPassRewardPanel(step))];
    readonly VintoPassBonusBankItem bank = new();
    readonly KitSmallButton activate = new(ButtonColour.Orange, "Pass.Golden", 320);
    readonly Caption golden = new("Pass.Golden", Styles.Gold);

    /// <summary>Shows above the road how many steps are completed, and how many there are.</summary>
    readonly Label completedSteps = new("", Styles.Gold with { Size = 40 });

    readonly KitIcon traveller = new("icons/rabbit-hat", TravellerSide) { Anchor = Anchor.Top, Components = [new LayoutElement { Ignore = true }] };
    /// <summary>
    /// The panel's bottom padding puts the list 62 + 12 = 74 above the lower edge. The paper starts
    /// at 62 and is 764 + 24 = 788 high, so it shows 12 below and above the list.
    /// </summary>
    readonly Image paper = new("pass/paper")
    {
        Anchor = Anchor.Bottom,
        Pivot = new(.5f, 0),
        Y = PaperY,
        Width = PaperWidth,
        Height = ListHeight + 2 * PaperMargin,
    };
    readonly UIBattlePassMiniPanel sign = new() { Anchor = Anchor.Top, Y = SignY };
    UIProgressLine road = null!;
    PopupPanel panel = null!;

    protected internal override void Layout()
    {
        // The road joins the middles of the first and last rows, so it is one StepLength shorter
        // than the number of rows suggests: 4 rows give 3 lengths.
        float length = StepLength * (rows.Length - 1);
        road = new UIProgressLine(new(0, length / 2), new(0, -length / 2))
        {
            Anchor = Anchor.Top,
            Y = -Headroom - (VintoPassRewardPanel.RowHeight + length) / 2,
            Height = length,
            CullsChildren = true,
            Components = [new LayoutElement { Ignore = true }],
        };
        // Leaves space above the first row, because the traveller (the character that moves along the steps) stands on the upper edge of a row.
        list.Rows.Padding = new(0, Headroom, 0, 0);
        list.Rows.Add(road);
        foreach (var row in rows)
            list.Rows.Add(row);
        list.Rows.Add(bank, traveller);
        panel = new PopupPanel
        {
            Y = PanelY,
            Gap = 0,
            Padding = new(Edge, SeasonPicture.FullHeight + HeadY, Edge, PaperY + PaperMargin),
            Children =
            [
                new Row
                {
                    Width = VintoPassRewardPanel.RowWidth,
                    Children = [Head(new Caption("Pass.Free", Styles.Gold)), new Spacer(), completedSteps, new Spacer(), Head(golden, activate)],
                },
                list,
            ],
        };
        // Both pictures are inserted at index 1, so the paper, inserted second, ends up before the
        // season's picture.
        panel.Frame.Insert(1, picture);
        panel.Frame.Insert(1, paper);
        panel.Frame.Add(
            sign,
            new KitIconButton(ButtonColour.Blue, "icons/keys")
            {
                Anchor = Anchor.TopLeft,
                Position = new(34, -26),
                WhenClicked = () => UIGameWindow.Instance!.OnCurrencyButtonClick(SoftCurrencyType.Keys),
            }
        );
        sign.Clicked += () => UIGameWindow.Instance!.ShowBubble(sign.Icon, SlotMachines.GetCountingTextKey("Pass.Help"));
        activate.Clicked += OfferTicket;
        Show(panel, showsCounters: true);
    }

    static SceneObject Head(params SceneObject[] children) =>
        new("Head")
        {
            Width = VintoPassRewardItem.CellWidth,
            Height = HeadHeight,
            Children = children,
        };
}
