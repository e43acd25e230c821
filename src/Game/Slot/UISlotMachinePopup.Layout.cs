/*
 * Builds the contents of the slot window and fills the fields that its other methods use. The
 * cabinet, reels and spin button go into the body, which can be switched off as a whole, while the
 * backdrop, currency bar, back button and win effects hang on the window itself and stay.
 * CreateWindow subscribes to events of the slot, so Layout must have run by then.
 */
using Hopreel.Game.Core.State;
using Hopreel.Game.Slot.Kit;
using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Rewards;
using Hopreel.Game.Ui.Visual;
using Hopreel.Game.Ui.Windows;

namespace Hopreel.Game.Slot;

public sealed partial class UISlotMachinePopup
{
    const float SpinButtonY = -640, TopBarY = -96, PanelTop = -300, BigWinY = 300, BackSide = 104;

    SceneObject body = null!;
    SlotCabinet cabinet = null!;
    SlotController slot = null!;
    SpinButtonFace spinButton = null!;
    CoinShower coinShower = null!;
    SkeletalTitle bigWin = null!;

    protected internal override void Layout()
    {
        // It must go on while a mini-game hides the body, so it sits on the window itself.
        slot = AddComponent(new SlotController());
        Add(new Image("machine/backdrop") { Touchable = true, Components = [new TextureScreentAdapter()] });
        body = Add(new SceneObject("Body") { Anchor = Anchor.Fill });
        cabinet = body.Add(new SlotCabinet());
        // Makes one view for each of the slot's reel groups, so the slot must exist before this
        // loop.
        for (int i = 0; i < slot.slotGroupsBeh.Length; i++)
            cabinet.Reels.Add(new ReelView(slot, i) { Position = SlotCabinet.Cell(i, 1) });
        // Part of the body, so the player cannot spin while the body is hidden.
        body.Add(spinButton = new SpinButtonFace { Y = SpinButtonY, Components = [new SpinButtonBehavior(slot)] });

        Add(new UICurrencyController(40, onTap: null, SoftCurrencyType.Coins, SoftCurrencyType.Carrot) { Anchor = Anchor.Top, Y = TopBarY, X = 60 });
        var back = Add(new Button("kit/arrow-back") { Name = "Back", Anchor = Anchor.TopLeft, X = 90, Y = TopBarY, Width = BackSide, Height = BackSide });
        back.Clicked += CloseWindow;
        Add(coinShower = new CoinShower { Y = PanelTop });
        Add(bigWin = new SkeletalTitle { Y = BigWinY });
        bigWin.SetData(SkeletalTitle.TitleType.BigWin);
        WindowAnimation = new UIFadeWindowAnimation(this, .25f, .2f);
    }
}
