namespace Hopreel.Common.Ui.Rewards;

/// <summary>Says for a moment how many things were collected. While they count twice, they double before the player's eyes.</summary>
sealed class CollectedCount : SceneObject
{
    /// <summary>Seconds until it has doubled.</summary>
    public const float DoublingTime = 1.1f;

    const float Seconds = 2, Growing = .3f, Leaving = .2f, BonusTime = .6f, BonusSide = 190;

    /// <summary>So far below them the things themselves leave it in sight.</summary>
    const float NumberDrop = 100;

    static readonly TextStyle doubled = Styles.Logo with { Colour = new(0xf4, 0xff, 0xc4), FootColour = new(0x5a, 0xc8, 0x2c) };

    readonly int count;
    readonly bool doubles;
    readonly Label number = new("", Styles.Logo) { Y = -NumberDrop };

    public CollectedCount(int count, bool doubles)
    {
        (this.count, this.doubles) = (count, doubles);
        Add(number);
    }

    /// <summary>All have arrived: the next count or window wants its place.</summary>
    public void Leave() => this.ScaleTo(0, Leaving).Ease(Ease.InQuad).OnComplete(Destroy);

    protected override void OnCreate()
    {
        DestroyAfter(Seconds);
        number.Text = $"+{(doubles ? count / 2 : count)}";
        number.ScaleFrom(0, Growing).Ease(Ease.OutBack);
        if (doubles) new Sequence(this).Wait(BonusTime).Call(ShowBonus).Wait(DoublingTime - BonusTime).Call(Double);
    }

    void ShowBonus() => Add(new KitIcon("icons/double-collect", BonusSide) { Y = BonusSide * .8f - NumberDrop }).ScaleFrom(0, Growing).Ease(Ease.OutBack);

    void Double()
    {
        (number.Text, number.Style) = ($"+{count}", doubled);
        number.ScaleFrom(1.5f, Growing).Ease(Ease.OutBack);
        Flight.Burst(this, number.WorldPosition, 1);
        AudioManager.PlayUISound("taskhit");
    }
}
