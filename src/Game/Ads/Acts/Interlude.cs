using Hopreel.Common.Gifts;

namespace Hopreel.Game.Ads.Acts;

/// <summary>The short act that starts by itself. A gift box falls on the stage and bursts open, because the player gets a gift for this act.</summary>
sealed class Interlude : Act
{
    const float BurstHeight = 420;

    readonly Skeleton box = GiftPack.CreateBox(GiftPack.Of("AdsGifts").box);
    readonly RabbitInHat rabbit = new() { X = -370, Y = Floor - 60 };

    public Interlude()
    {
        (box.Y, box.Scale) = (Floor, 1.8f);
        rabbit.StartIdling();
        Add(box, rabbit);
    }

    protected override IEnumerator<Wait> Play()
    {
        box.Player.Play("fall");
        box.Player.Queue("jump", loop: true);
        Sound("chestappear");
        yield return Wait.Seconds(1.2f);
        rabbit.PlayOnce("hatjump3");
        yield return Wait.Seconds(.5f);
        box.Player.Play("open");
        Sound("giftopen");
        yield return Wait.Seconds(.5f);
        Add(Sparkle.StarBurst(30)).Y = Floor + BurstHeight;
        Applaud();
    }
}
