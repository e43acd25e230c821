using System.Runtime.InteropServices;

namespace Hopreel.Game.Slot.Wins;

/// <summary>Throws coins into the air for a great win. They tumble and fall off the screen. A throw may begin before the last one has ended.</summary>
public sealed class CoinShower : SceneObject
{
    const float Gravity = 3000, Side = 110, LongestDelay = .7f;

    /// <summary>How far below this object a coin is off the screen and is removed.</summary>
    const float Drop = 1800;

    readonly List<Coin> coins = [];

    /// <summary>Coins start at most this far to the left and right of this object.</summary>
    public float Mouth { get; init; } = 240;

    /// <summary>How high the highest coins rise, in canvas units.</summary>
    public float Rise { get; init; } = 1150;

    /// <summary>The highest sideways speed, in canvas units per second.</summary>
    public float Spread { get; init; } = 380;

    public void Jump(int coinsCount)
    {
        var random = App.Random;
        for (int i = 0; i < coinsCount; i++)
        {
            coins.Add(new()
            {
                Time = -LongestDelay * i / coinsCount,
                Start = random.Range(-Mouth, Mouth),
                Speed = new(random.Range(-Spread, Spread), MathF.Sqrt(2 * Gravity * Rise * random.Range(.35f, 1f))),
                Size = Side * random.Range(.6f, 1.3f),
                Turn = random.Range(0f, 360), Turning = random.Range(-200f, 200),
                Tumble = random.Range(0f, 6), Tumbling = random.Range(6f, 13),
            });
        }
        // Large coins look nearer, so they are drawn last.
        coins.Sort(static (one, other) => one.Size.CompareTo(other.Size));
        if (coinsCount > 0) AudioManager.PlayUISound("coinappear");
    }

    protected override void OnUpdate()
    {
        foreach (ref var coin in CollectionsMarshal.AsSpan(coins)) coin.Time += App.Clock.Delta;
        coins.RemoveAll(static coin => coin.Place.Y < -Drop);
    }

    protected override void Draw(Painter painter)
    {
        var canvas = painter.Canvas;
        foreach (ref readonly var coin in CollectionsMarshal.AsSpan(coins))
        {
            if (coin.Time < 0) continue;
            var place = coin.Place;
            canvas.Save();
            canvas.Translate(place.X, -place.Y);
            canvas.RotateDegrees(coin.Turn + coin.Turning * coin.Time);
            TurningCoin.Draw(painter, coin.Size, coin.Tumble + coin.Tumbling * coin.Time);
            canvas.Restore();
        }
    }

    /// <summary>The random values that a coin gets when it is thrown. Its place and rotation follow from them and the time since then.</summary>
    struct Coin
    {
        public float Time, Start, Size, Turn, Turning, Tumble, Tumbling;
        public Vector2 Speed;

        public readonly Vector2 Place => Time <= 0 ? default : new(Start + Speed.X * Time, Speed.Y * Time - Gravity * Time * Time / 2);
    }
}
