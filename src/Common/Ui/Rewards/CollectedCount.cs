using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Rewards;

/// <summary>Shows for a moment how many items were collected. If a bonus doubles the items, the number doubles while the player watches.</summary>
sealed class CollectedCount : SceneObject
{
    /// <summary>Seconds until the number doubles.</summary>
    public const float DoublingTime = 1.1f;

    const float GrowSeconds = .3f,
        ShrinkSeconds = .2f,
        BonusTime = .6f,
        BonusSide = 190;

    /// <summary>How far the number is below the items, so that they do not hide it.</summary>
    const float NumberDrop = 100;

    static readonly TextStyle doubled = Styles.Logo with { Colour = new(0xf4, 0xff, 0xc4), BottomColour = new(0x5a, 0xc8, 0x2c) };

    readonly int count;
    readonly bool doubles;
    readonly Label number = new("", Styles.Logo) { Y = -NumberDrop };

    public CollectedCount(int count, bool doubles)
    {
        (this.count, this.doubles) = (count, doubles);
        Add(number);
        AddComponent(new ShownOnMap());
    }

    /// <summary>Removes the number. Call this when all items have arrived, to make room for the next number or for a window.</summary>
    public void ShrinkAndDestroy() => this.ScaleTo(0, ShrinkSeconds).Ease(Ease.InQuad).OnComplete(Destroy);

    protected override void OnCreate()
    {
        number.Text = $"+{(doubles ? count / 2 : count)}";
        number.ScaleFrom(0, GrowSeconds).Ease(Ease.OutBack);
        if (doubles)
            new Sequence(this).Wait(BonusTime).Call(ShowBonus).Wait(DoublingTime - BonusTime).Call(Double);
    }

    void ShowBonus() => Add(new KitIcon("icons/double-collect", BonusSide) { Y = BonusSide * .8f - NumberDrop }).ScaleFrom(0, GrowSeconds).Ease(Ease.OutBack);

    void Double()
    {
        (number.Text, number.Style) = ($"+{count}", doubled);
        number.ScaleFrom(1.5f, GrowSeconds).Ease(Ease.OutBack);
        Flight.Burst(this, number.WorldPosition, 1);
        if (UIGameWindow.IsMapVisible)
            AudioManager.PlayUISound("taskhit");
    }
}
