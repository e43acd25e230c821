using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Wins;
using Hopreel.Game.Social.Sharing;

namespace Hopreel.Game.Slot.View;

public sealed partial class UISlotMachinePopup
{
    const float SpinButtonY = -640,
        BackSide = 128,
        ArrowSide = 74,
        InfoX = 370,
        InfoY = -372,
        InfoSide = 92,
        LevelY = 52,
        LineButtonX = 462,
        FreeX = 84,
        FreeScale = .88f,
        CountsY = -178,
        CountersRoom = 700,
        RainbowRadius = 480,
        RainbowY = 272;

    /// <summary>
    /// The stops of the reels before the first spin. At the default machine they show a coin, a rabbit and a star, which do not look like a win.
    /// </summary>
    static readonly int[] firstStops = [0, 6, 2];

    readonly ShareButton share = new() { Position = new(InfoX, InfoY) };
    readonly CountSigns counts = new() { Anchor = Anchor.Top, Y = CountsY };

    SceneObject body = null!;
    SlotCabinet cabinet = null!;
    SlotController slot = null!;
    Audience audience = null!;
    SpinButtonFace spinButton = null!;
    ReelView[] reels = [];

    protected internal override void Layout()
    {
        // The controller is added to the window itself, because it must keep running while a mini-game hides the body.
        slot = AddComponent(new SlotController());
        App.Art.Preload(slot.settings.Pictures);
        Add(new FairBackdrop { Touchable = true });
        // A tap beside all other buttons speeds up the spin. This button fills the window, so it is added before the others, which must be in front of it.
        Add(
            new Button
            {
                Name = "Hurry",
                Anchor = Anchor.Fill,
                Silent = true,
                WhenClicked = slot.ForceStopSlot,
            }
        );
        body = Add(new SceneObject("Body") { Anchor = Anchor.Fill });
        // In the body, so that a mini-game hides the rainbow as well.
        body.Add(new Rainbow(RainbowRadius) { Y = RainbowY });
        var grid = new ReelGrid(slot.slotGroupsBeh.Length, SlotMachineSettings.VisibleRows);
        cabinet = body.Add(new SlotCabinet(grid, keepSidesFree: slot.winController.linesController.Lines.Count > 1));
        reels = new ReelView[slot.slotGroupsBeh.Length];
        for (int i = 0; i < slot.slotGroupsBeh.Length; i++)
        {
            slot.slotGroupsBeh[i].JumpTo(firstStops[i % firstStops.Length]);
            reels[i] = cabinet.Reels.Add(new ReelView(slot.slotGroupsBeh[i], grid) { Position = grid[i] });
        }
        foreach (var line in slot.winController.linesController.Lines)
            cabinet.Lines.Add(new SlotLineRenderer(line, grid));
        cabinet.Add(
            new Button("icons/info")
            {
                Name = "Prizes",
                Position = new(-InfoX, InfoY),
                Width = InfoSide,
                Height = InfoSide,
                WhenClicked = OpenPayTable,
            }
        );
        cabinet.Add(share);
        // The audience is added after the cabinet, so that it stays bright when the cabinet darkens everything behind itself.
        audience = body.Add(new Audience { Active = !slot.controls.HasBetOptions });
        if (slot.controls.HasBetOptions)
            AddBetControls(grid);
        body.Add(
            spinButton = new SpinButtonFace
            {
                Y = SpinButtonY,
                Price = () => slot.controls.TotalBet,
                FreeSpins = () => slot.VisibleFreeSpins,
                IsStopButton = () => slot.CanStop,
                HintKey = slot.controls.HoldToAutoSpin ? "Slot.HoldForAuto" : "",
                Components = [new SpinButtonBehavior(slot)],
            }
        );

        body.Add(new LevelBar(slot) { Anchor = Anchor.Bottom, Y = LevelY }).CelebrationBegan += CelebrateLevel;
        // The hand points from the side, so that it does not cover the level's prize.
        body.Add(
            new HelpingHand(ShouldHintAtSpinButton)
            {
                X = 150,
                Y = SpinButtonY + 45,
                Rotation = 78,
            }
        );

        Add(
            new UICurrencyController(32, onTap: null, Goods.Coins, Goods.Carrots, Goods.Stars)
            {
                Anchor = Anchor.Top,
                Y = UIGameWindow.TopBarY,
                TotalWidth = CountersRoom,
                PlacesBeside = { [Goods.DoubleCollect] = counts.DoubleCollect, [Goods.Rainbow] = counts.Rainbow },
            }
        );
        body.Add(counts);
        body.Add(
            new FreeCarrots
            {
                Anchor = Anchor.TopRight,
                X = -FreeX,
                Y = UIGameWindow.TopBarY,
                Scale = FreeScale,
            }
        );
        body.Add(
            new Button("kit/button-round")
            {
                Name = "Back",
                Anchor = Anchor.TopLeft,
                X = 90,
                Y = UIGameWindow.TopBarY,
                Width = BackSide,
                Height = BackSide,
                WhenClicked = CloseWindow,
                Children =
                [
                    new Image("kit/arrow-back")
                    {
                        Y = 8,
                        Width = ArrowSide,
                        Height = ArrowSide,
                    },
                ],
            }
        );
        WindowAnimation = new UIFadeWindowAnimation(this, .25f, .2f);
    }

    void AddBetControls(ReelGrid grid)
    {
        body.Add(new BetPanel(slot));
        var lines = slot.winController.linesController.Lines;
        if (lines.Count == 1)
            return;
        // The number of each line stands where the line begins or ends, whichever place has fewer numbers so far.
        Column[] left = AddPlaces(-LineButtonX),
            right = AddPlaces(LineButtonX);
        foreach (var line in lines)
        {
            var place = new[] { left[line.rayCasters[0].Row], right[line.rayCasters[^1].Row] }.MinBy(place => place.Children.Count)!;
            place.Add(new LineButton(slot, line.Number));
            place.Scale = Math.Min(1, grid.CellSize.Y / (place.Children.Count * LineButton.Side));
        }
        slot.controls.ChangeSelectedLinesEvent += ShowLines;

        Column[] AddPlaces(float x) => [.. Enumerable.Range(0, grid.Rows).Select(row => cabinet.Add(new Column { X = x, Y = grid[0, row].Y }))];
    }

    bool ShouldHintAtSpinButton() => !slot.ReelsSpin && slot.controls.HasCarrotsForBet && GameController.Instance.GetSpinCount() == 0;
}
