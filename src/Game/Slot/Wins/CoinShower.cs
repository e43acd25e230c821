using System.Runtime.InteropServices;

namespace Hopreel.Game.Slot.Wins;

/// <summary>
/// Throws coins into the air for a great win. The coins tumble and fall off the screen. The next throw may begin before all coins of the last one have fallen.
/// </summary>
public sealed class CoinShower : SceneObject
{
    const float Gravity = 3000,
        Side = 110,
        MaxDelay = .7f;

    /// <summary>A coin that is this far below this object is off the screen and is removed.</summary>
    const float FallDistance = 1800;

    /// <summary>Coins start at most this far to the left and right of this object.</summary>
    const float MaxStartOffset = 240;

    /// <summary>How high the highest coins rise, in canvas units.</summary>
    const float MaxRise = 1150;

    /// <summary>The highest sideways speed, in canvas units per second.</summary>
    const float MaxSidewaysSpeed = 380;

    readonly List<Coin> coins = [];

    public void Jump(int coinsCount)
    {
        var random = App.Random;
        for (int i = 0; i < coinsCount; i++)
        {
            coins.Add(
                new()
                {
                    Time = -MaxDelay * i / coinsCount,
                    StartX = random.Range(-MaxStartOffset, MaxStartOffset),
                    Speed = new(random.Range(-MaxSidewaysSpeed, MaxSidewaysSpeed), MathF.Sqrt(2 * Gravity * MaxRise * random.Range(.35f, 1f))),
                    Size = Side * random.Range(.6f, 1.3f),
                    StartAngle = random.Range(0f, 360),
                    AngularSpeed = random.Range(-200f, 200),
                    StartTumble = random.Range(0f, 6),
                    TumbleSpeed = random.Range(6f, 13),
                }
            );
        }
        // Large coins look nearer, so they are rendered last, in front of the others.
        coins.Sort(static (one, other) => one.Size.CompareTo(other.Size));
        if (coinsCount > 0)
            AudioManager.PlayUISound("coinappear");
    }

    protected override void OnUpdate()
    {
        foreach (ref var coin in CollectionsMarshal.AsSpan(coins))
            coin.Time += App.Clock.Delta;
        coins.RemoveAll(static coin => coin.Position.Y < -FallDistance);
    }

    protected override void Draw(Painter painter)
    {
        var canvas = painter.Canvas;
        foreach (ref readonly var coin in CollectionsMarshal.AsSpan(coins))
        {
            if (coin.Time < 0)
                continue;
            var place = coin.Position;
            canvas.Save();
            canvas.Translate(place.X, -place.Y);
            canvas.RotateDegrees(coin.StartAngle + coin.AngularSpeed * coin.Time);
            TurningCoin.Draw(painter, coin.Size, coin.StartTumble + coin.TumbleSpeed * coin.Time);
            canvas.Restore();
        }
    }

    /// <summary>
    /// The random values that a coin gets when it is thrown, and the seconds since then. The coin's position and rotation are calculated from them.
    /// </summary>
    struct Coin
    {
        public float Time,
            StartX,
            Size,
            StartAngle,
            AngularSpeed,
            StartTumble,
            TumbleSpeed;
        public Vector2 Speed;

        public readonly Vector2 Position => Time <= 0 ? default : new(StartX + Speed.X * Time, Speed.Y * Time - Gravity * Time * Time / 2);
    }
}
