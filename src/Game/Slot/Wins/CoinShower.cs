using System.Runtime.InteropServices;
using Hopreel.Game.Ui.Map;
using SkiaSharp;

namespace Hopreel.Game.Slot.Wins;

/// <summary>Throws coins up from where it stands, for a great win. They tumble and fall out of the picture; throws may overlap.</summary>
public sealed class CoinShower : SceneObject
{
    const float Gravity = 3000, Side = 110, LongestDelay = .7f;

    /// <summary>Shares of a picture's side: the coin on it, and how thick that is.</summary>
    const float Radius = .405f, Thickness = .13f, Outline = .045f;

    /// <summary>How far below it a coin is out of sight.</summary>
    const float Drop = 1800;

    static readonly SKColor edge = new(0xd0, 0x74, 0x08);

    readonly Picture picture = App.Art.Get("icons/coins");
    readonly List<Coin> coins = [];

    /// <summary>From how far to a side they come.</summary>
    public float Mouth { get; init; } = 240;

    /// <summary>How high the highest coins rise, in canvas units.</summary>
    public float Rise { get; init; } = 1150;

    /// <summary>How far to a side the widest fly in a second.</summary>
    public float Spread { get; init; } = 380;

    public bool IsEmpty => coins.Count == 0;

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
        // The large ones are nearer.
        coins.Sort(static (one, other) => one.Size.CompareTo(other.Size));
        if (coinsCount > 0) AudioManager.Instance?.PlayUISound("coinappear");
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
            Draw(painter, coin.Size, coin.Tumble + coin.Tumbling * coin.Time);
            canvas.Restore();
        }
    }

    // Turned aside, a coin shows its edge beside its narrow face.
    void Draw(Painter painter, float size, float angle)
    {
        var (sin, cos) = MathF.SinCos(angle);
        float face = MathF.Abs(cos), thickness = Thickness * size * MathF.Abs(sin), radius = Radius * size;
        var side = SKRect.Create(-radius * face - thickness / 2, -radius, 2 * radius * face + thickness, 2 * radius);
        painter.Canvas.DrawRoundRect(side, radius * face + thickness / 4, radius, painter.Fatten(Styles.Brown, Outline * size));
        painter.Canvas.DrawRoundRect(side, radius * face + thickness / 4, radius, painter.Fill(edge));
        painter.Canvas.Translate(MathF.CopySign(thickness / 2, sin * cos), 0);
        painter.Canvas.Scale(face, 1);
        picture.Draw(painter, SKRect.Create(-size / 2, -size / 2, size, size), SKColors.White);
    }

    /// <summary>All that it does follows from its throw and the time since.</summary>
    struct Coin
    {
        public float Time, Start, Size, Turn, Turning, Tumble, Tumbling;
        public Vector2 Speed;

        public readonly Vector2 Place => Time <= 0 ? default : new(Start + Speed.X * Time, Speed.Y * Time - Gravity * Time * Time / 2);
    }
}
