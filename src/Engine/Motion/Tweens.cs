using SkiaSharp;

namespace Hopreel.Engine.Motion;

/// <summary>Changes over time, asked of what they change: <c>panel.MoveTo(0, 40, .3f).Ease(Ease.OutBack)</c>.</summary>
public static class Tweens
{
    public static Tween MoveTo(this SceneObject target, float x, float y, float seconds) =>
        Of(target, seconds, () => target.Position, place => target.Position = place, new(x, y));

    public static Tween MoveXTo(this SceneObject target, float x, float seconds) => Of(target, seconds, () => target.X, value => target.X = value, x);

    public static Tween MoveYTo(this SceneObject target, float y, float seconds) => Of(target, seconds, () => target.Y, value => target.Y = value, y);

    /// <summary>To a place that counts across windows and scenes.</summary>
    public static Tween WorldMoveTo(this SceneObject target, Vector2 place, float seconds) =>
        Of(target, seconds, () => target.WorldPosition, value => target.WorldPosition = value, place);

    /// <summary>Only across, so that height can follow another ease.</summary>
    public static Tween WorldMoveXTo(this SceneObject target, float x, float seconds) =>
        Of(target, seconds, () => target.WorldPosition.X, value => target.WorldPosition = target.WorldPosition with { X = value }, x);

    /// <inheritdoc cref="WorldMoveXTo"/>
    public static Tween WorldMoveYTo(this SceneObject target, float y, float seconds) =>
        Of(target, seconds, () => target.WorldPosition.Y, value => target.WorldPosition = target.WorldPosition with { Y = value }, y);

    /// <summary>
    /// Along a Bézier curve from where the target is to the last of the world places, pulled aside by those before it.
    /// With one before it and an even pace, the target flies as if thrown.
    /// </summary>
    /// <param name="turn">Whether its right side leads.</param>
    public static Tween CurveTo(this SceneObject target, Vector2[] places, float seconds, bool turn = false) =>
        new CurveTween(target, seconds, places, turn).Ease(Ease.Linear);

    public static Tween ScaleTo(this SceneObject target, float scale, float seconds) => target.ScaleTo(scale, scale, seconds);

    /// <summary>Jumps to a scale and comes back to its own size from there: it pops in, or swells for a moment.</summary>
    public static Tween ScaleFrom(this SceneObject target, float scale, float seconds)
    {
        target.Scale = scale;
        return target.ScaleTo(1, seconds);
    }

    public static Tween ScaleTo(this SceneObject target, float x, float y, float seconds) =>
        Of(target, seconds, () => new Vector2(target.ScaleX, target.ScaleY), value => (target.ScaleX, target.ScaleY) = (value.X, value.Y), new(x, y));

    public static Tween RotateTo(this SceneObject target, float degrees, float seconds) =>
        Of(target, seconds, () => target.Rotation, value => target.Rotation = value, degrees);

    public static Tween FadeTo(this SceneObject target, float opacity, float seconds) =>
        Of(target, seconds, () => target.Opacity, value => target.Opacity = value, opacity);

    public static Tween FillTo(this Image target, float amount, float seconds) =>
        Of(target, seconds, () => target.FillAmount, value => target.FillAmount = value, amount);

    /// <summary>Lets its letters arrive one after another from now on, or go from the last to the first.</summary>
    /// <param name="gap">Seconds from one letter to the next.</param>
    public static Tween Spell(this Label target, float gap = .04f, bool away = false)
    {
        target.Arrived = away ? 1 : 0;
        return Value(target.Arrived, 1 - target.Arrived, target.Text.Length * gap, arrived => target.Arrived = arrived, target).Ease(Ease.Linear);
    }

    /// <summary>Drawn frames, one after another: <c>bird.ShowFrames(12, "bird-1", "bird-2").Loop()</c>.</summary>
    public static Tween ShowFrames(this Image target, float perSecond, params string[] pictures)
    {
        Picture[] frames = [.. pictures.Select(App.Art.Get)];
        return Value(0, frames.Length, frames.Length / perSecond, frame => target.Picture = frames[Math.Min((int)frame, frames.Length - 1)], target)
            .Ease(Ease.Linear);
    }

    /// <summary>Throws it about its place by up to that many units, less and less, in real time.</summary>
    public static Tween Shake(this SceneObject target, float strength, float seconds) =>
        new ShakeTween(target, strength, seconds).Ease(Ease.Linear).Unscaled();

    /// <summary>Any number.</summary>
    public static Tween Value(float from, float to, float seconds, Action<float> set, Component? target = null) =>
        Of(target, seconds, () => from, set, to);

    public static Tween Value(SKColor from, SKColor to, float seconds, Action<SKColor> set, Component? target = null) =>
        Of(target, seconds, () => from, set, to);

    /// <summary>Counts in whole numbers and tells each new one once: <c>Tweens.Count(0, win, 1, coins => label.Text = $"{coins}", label)</c>.</summary>
    public static Tween Count(long from, long to, float seconds, Action<long> show, Component? target = null)
    {
        long? shown = null;
        return new ValueTween<long>(target, seconds, () => from, value =>
        {
            if (value == shown) return;
            shown = value;
            show(value);
        }, to, static (start, end, part) => start + (long)Math.Round((end - start) * (double)part));
    }

    /// <summary>Kills the tweens that change the target, or those of them with that id.</summary>
    public static void KillTweens(this Component target, string? id = null, bool complete = false) => App.Current.Tweens.Kill(target, id, complete);

    static Tween Of(Component? target, float seconds, Func<float> get, Action<float> set, float end) =>
        new ValueTween<float>(target, seconds, get, set, end, float.Lerp);

    static Tween Of(Component? target, float seconds, Func<Vector2> get, Action<Vector2> set, Vector2 end) =>
        new ValueTween<Vector2>(target, seconds, get, set, end, Vector2.Lerp);

    static Tween Of(Component? target, float seconds, Func<SKColor> get, Action<SKColor> set, SKColor end) =>
        new ValueTween<SKColor>(target, seconds, get, set, end, Mix);

    internal static SKColor Mix(SKColor from, SKColor to, float part)
    {
        byte Between(byte a, byte b) => (byte)Math.Clamp(a + (b - a) * part + .5f, 0, 255);
        return new(Between(from.Red, to.Red), Between(from.Green, to.Green), Between(from.Blue, to.Blue), Between(from.Alpha, to.Alpha));
    }
}
