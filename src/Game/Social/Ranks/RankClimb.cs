using Hopreel.Game.Social.Players;
using SkiaSharp;

namespace Hopreel.Game.Social.Ranks;

/// <summary>
/// Animates the row of a player or a clan that rises in a ranking. Balloons carry the row up while the rest gets dark, the rows on the way make room,
/// and the row lands at its new rank. The animation takes the place of the list with the same ranking, and shows that list again at the end.
/// </summary>
public sealed class RankClimb<TRow, TParticipant> : SceneObject
    where TRow : SceneObject, IView<Ranked<TParticipant>>, new()
{
    const float LookSeconds = .5f,
        GrowSeconds = .3f,
        GrownScale = 1.08f,
        LandSeconds = .3f;

    const float BalloonsX = 180,
        BalloonWidth = 96,
        BalloonHeight = 184,
        LeaveSeconds = 1.6f,
        LeaveDistance = 1800;

    /// <summary>Seconds of the flight for each row that is passed.</summary>
    const float SecondsPerRow = .1f;

    /// <summary>Maximum duration of the flight, in seconds, however many rows are passed.</summary>
    const float MaxFlightSeconds = 3;

    /// <summary>Minimum number of seconds between two ticking sounds.</summary>
    const float MinSecondsBetweenTicks = .07f;

    /// <summary>Where the row starts in the visible part of the list. 0 is the top, 1 the bottom.</summary>
    const float StartsAt = .8f;

    /// <summary>Where the row lands in the visible part of the list. 0 is the top, 1 the bottom.</summary>
    const float LandsAt = .5f;

    static readonly SKColor dusk = new(0x1a, 0x0b, 0x2e, 0x70);
    static readonly (string Picture, float X, float Turn)[] balloons = [("gold", -12, 20), ("teal", 12, -20), ("red", 0, 0)];

    readonly LongList<TRow, Ranked<TParticipant>> list;
    readonly IReadOnlyList<Ranked<TParticipant>> ranking;
    readonly int from,
        to;
    double nextTick;
    readonly SceneObject others = new("Others") { Anchor = Anchor.Fill, ClipRadius = 0 };
    readonly ScreenOverlay dark = new();
    readonly TRow own = new() { Anchor = Anchor.Top };
    readonly Dictionary<TRow, (int Participant, int Place)> shown = [];

    /// <param name="ranking">The current ranking, which is also in the list.</param>
    /// <param name="from">Index of the row's old place.</param>
    /// <param name="to">Index of the row's new place.</param>
    public RankClimb(LongList<TRow, Ranked<TParticipant>> list, IReadOnlyList<Ranked<TParticipant>> ranking, int from, int to)
    {
        (this.list, this.ranking, this.from, this.to) = (list, ranking, from, to);
        (Size, Position) = (list.Size, list.Position);
        Add(others, dark, own);
        int inView = (int)(Height / (own.Height + list.Gap)) + 3;
        for (int i = 0; i < inView; i++)
            others.Add(new TRow { Anchor = Anchor.Top });
    }

    /// <summary>Starts the animation. It is done when the row has landed and the list is visible again.</summary>
    public Tween Play()
    {
        list.Active = false;
        ShowAt(from);
        // The balloons are behind the row, so that it hides the ends of their strings.
        var carried = new SceneObject("Balloons")
        {
            Anchor = Anchor.TopLeft,
            Position = new(BalloonsX, -30),
            Scale = 0,
        };
        foreach (var (colour, x, turn) in balloons)
            carried.Add(
                new Image($"world/balloon-{colour}")
                {
                    Width = BalloonWidth,
                    Height = BalloonHeight,
                    Pivot = new(.5f, 0),
                    X = x,
                    Rotation = turn,
                }
            );
        own.Insert(0, carried);

        return new Sequence(this)
            .Wait(LookSeconds)
            .Call(() => AudioManager.PlayUISound("balloons"))
            .Append(own.ScaleTo(GrownScale, GrowSeconds).Ease(Ease.OutBack))
            .Join(carried.ScaleTo(1, GrowSeconds).Ease(Ease.OutBack))
            .Join(Tweens.Value(dusk.WithAlpha(0), dusk, GrowSeconds, colour => dark.Colour = colour, dark))
            .Append(Tweens.Value(from, to, Math.Min(MaxFlightSeconds, (from - to) * SecondsPerRow), ShowAt, this).Ease(Ease.InOutSine))
            .Call(() => Land(carried))
            .Append(own.ScaleTo(1, LandSeconds).Ease(Ease.OutBounce))
            .Join(Tweens.Value(dusk, dusk.WithAlpha(0), LandSeconds, colour => dark.Colour = colour, dark))
            .Call(Destroy);
    }

    // Ends the animation when its window closes. Otherwise its ticking would go on, and it would cover the list if the player opens the window again.
    protected override void OnDisable()
    {
        list.Active = true;
        Destroy();
    }

    void Land(SceneObject carried)
    {
        AudioManager.PlayUISound("taskhit");
        Parent!.Add(Sparkle.StarBurst()).WorldPosition = own.WorldPosition;
        carried.SetParent(Parent, keepWorldPosition: true);
        carried.MoveYTo(carried.Y + LeaveDistance, LeaveSeconds).Ease(Ease.InQuad).OnComplete(carried.Destroy);
    }

    /// <param name="at">Index of the row's current place. Not a whole number while the row passes another one.</param>
    void ShowAt(float at)
    {
        float step = own.Height + list.Gap,
            view = Size.Y,
            left = (at - to) / (from - to);
        float end = ranking.Count * step - list.Gap - view,
            middle = at * step + own.Height / 2;
        float scrolled = Math.Clamp(middle - view * float.Lerp(LandsAt, StartsAt, left), 0, Math.Max(0, end));
        own.Y = scrolled - middle;
        if (Show(own, to, (int)MathF.Round(at)))
            Tick();

        int first = (int)(scrolled / step);
        for (int i = first; i < first + others.Children.Count; i++)
        {
            var row = (TRow)others.Children[i % others.Children.Count];
            row.Active = i != to && i < ranking.Count;
            if (!row.Active)
                continue;
            // Rows that were not passed yet are still one place higher.
            float place = i > to ? i - Math.Clamp(at - i + 1, 0, 1) : i;
            Show(row, i, (int)MathF.Round(place));
            row.Y = scrolled - place * step - row.Height / 2;
        }
    }

    // Limits how often the tick sounds, so that it does not turn into a buzz when many rows are passed.
    void Tick()
    {
        if (App.Clock.Now < nextTick)
            return;
        nextTick = App.Clock.Now + MinSecondsBetweenTicks;
        AudioManager.PlayUISound("win_tick");
    }

    /// <summary>Shows a participant in the row. Returns whether the row has moved to another place since the last call.</summary>
    bool Show(TRow row, int participant, int place)
    {
        bool isNew = !shown.TryGetValue(row, out var before);
        if (before == (participant, place) && !isNew)
            return false;
        shown[row] = (participant, place);
        row.Show(ranking[place] with { Participant = ranking[participant].Participant });
        return !isNew;
    }
}
