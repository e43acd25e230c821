/*
 * Plays a chest's opening as a chain. OpenPopup fills the row of pictures, picks the chest's skin
 * and starts two clips; the chest's "burst" signal calls LeapOut, which lets the pictures rise;
 * callEnd, handed over with the second clip, waits a little and closes the window.
 */
namespace Hopreel.Game.Ui.Rewards;

/// <summary>A chest drops, bursts open and shows what is in it; then it goes by itself.</summary>
public sealed class UITresureFlyPopup : UIPopupWindow
{
    const int FinestChest = 3;
    const float GoldWidth = 210, GoldHeight = 70, GoldY = 145;

    const float ShownSeconds = .8f, ChestY = -330, ChestScale = 1.5f, Inside = -160, Above = 240, Side = 190, RisingSeconds = .5f;

    readonly Skeleton treasure = new("chest") { Y = ChestY, Scale = ChestScale };
    readonly Particles gold = Sparkle.CoinSparkle(GoldWidth, GoldHeight);
    readonly ArcRow things = new(20) { Radius = 800 };

    /// <param name="winningcount">The more was won, the finer is the chest.</param>
    /// <param name="pictures">What leaps out of it.</param>
    public void OpenPopup(int winningcount, params string[] pictures)
    {
        things.DestroyChildren();
        foreach (string picture in pictures) things.Add(new KitIcon(picture, Side));
        // Nothing shows of the pictures until LeapOut scales them up to 1.
        things.Scale = 0;
        // Skins are named by number, from 1 to 3: a count of 0 gives "1", a count of 7 gives "3".
        treasure.Player.Skin = Math.Clamp(winningcount, 1, FinestChest).ToString();
        OpenPopup();
        gold.Stop();
        UIAnimationAssistant.ShowSkeletalAnimationWithIndex(treasure, [new("animation-Start"), new("animation", callEnd)], setupPoseflag: true);
    }

    protected internal override void Layout()
    {
        Add(new Cover { Colour = Styles.Dusk });
        Add(treasure, things);
        treasure.Add(gold).LocalPosition = new(0, GoldY);
        // Subscribed here and not in OpenPopup, or another opening would add a second handler.
        treasure.Player.Signalled += signal =>
        {
            if (signal == "burst") LeapOut();
        };
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .2f, closeSeconds: .25f);
    }

    void LeapOut()
    {
        gold.Play();
        // Back into the chest first, because an earlier opening left the row at Above.
        things.Y = Inside;
        things.MoveYTo(Above, RisingSeconds).Ease(Ease.OutBack);
        things.ScaleTo(1, RisingSeconds).Ease(Ease.OutBack);
    }

    void callEnd() => new Sequence(this).Wait(ShownSeconds).Call(() => CloseWindow(PopupCallbackType.None));
}
