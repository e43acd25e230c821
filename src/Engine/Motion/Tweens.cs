using SkiaSharp;

namespace Hopreel.Engine.Motion;

/// <summary>Creates tweens as extension methods of the object that they change: <c>panel.MoveTo(0, 40, .3f).Ease(Ease.OutBack)</c>.</summary>
public static class Tweens
{
    public static Tween MoveTo(this SceneObject target, float x, float y, float seconds) =>
        Of(target, seconds, () => target.Position, place => target.Position = place, new(x, y));

    public static Tween MoveXTo(this SceneObject target, float x, float seconds) => Of(target, seconds, () => target.X, value => target.X = value, x);

    public static Tween MoveYTo(this SceneObject target, float y, float seconds) => Of(target, seconds, () => target.Y, value => target.Y = value, y);

    /// <summary>Moves the target to a place in world units, which are the same in all windows and scenes.</summary>
    public static Tween WorldMoveTo(this SceneObject target, Vector2 place, float seconds) =>
        Of(target, seconds, () => target.WorldPosition, value => target.WorldPosition = value, place);

    /// <summary>Moves the target along one axis only, so that each axis can have its own easing.</summary>
    public static Tween WorldMoveXTo(this SceneObject target, float x, float seconds) =>
        Of(target, seconds, () => target.WorldPosition.X, value => target.WorldPosition = target.WorldPosition with { X = value }, x);

    /// <inheritdoc cref="WorldMoveXTo"/>
    public static Tween WorldMoveYTo(this SceneObject target, float y, float seconds) =>
        Of(target, seconds, () => target.WorldPosition.Y, value => target.WorldPosition = target.WorldPosition with { Y = value }, y);

    /// <summary>
    /// Moves the target along a Bézier curve from its position to the last of the places. The places before it are the control points
    /// of the curve. With a single control point, the target flies as if thrown.
    /// </summary>
    /// <param name="places">In world units.</param>
    /// <param name="faceDirection">Whether the target is rotated so that its right side points in the direction of flight.</param>
    public static Tween CurveTo(this SceneObject target, Vector2[] places, float seconds, bool faceDirection = false) =>
        new CurveTween(target, seconds, places, faceDirection).Ease(Ease.Linear);

    public static Tween ScaleTo(this SceneObject target, float scale, float seconds) => target.ScaleTo(scale, scale, seconds);

    /// <summary>Sets the scale at once and animates it back to 1: the target pops in, or swells for a moment.</summary>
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

    /// <summary>Shows the letters of a label one after another, from the first to the last.</summary>
    /// <param name="secondsPerLetter">Seconds from one letter to the next.</param>
    /// <param name="hide">Hides the letters instead, from the last to the first.</param>
    public static Tween ShowLetters(this Label target, float secondsPerLetter = .04f, bool hide = false)
    {
        target.RevealedShare = hide ? 1 : 0;
        return Value(target.RevealedShare, 1 - target.RevealedShare, target.Text.Length * secondsPerLetter, share => target.RevealedShare = share, target)
            .Ease(Ease.Linear);
    }

    /// <summary>Plays pictures as an animation: <c>bird.ShowFrames(12, "bird-1", "bird-2").Loop()</c>.</summary>
    public static Tween ShowFrames(this Image target, float perSecond, params string[] pictures)
    {
        Picture[] frames = [.. pictures.Select(App.Art.Get)];
        return Value(0, frames.Length, frames.Length / perSecond, frame => target.Picture = frames[Math.Min((int)frame, frames.Length - 1)], target)
            .Ease(Ease.Linear);
    }

    /// <summary>Shakes the target around its position, less and less, in real time.</summary>
    /// <param name="strength">The largest distance from its position along each axis, in canvas units.</param>
    public static Tween Shake(this SceneObject target, float strength, float seconds) => new ShakeTween(target, strength, seconds).Ease(Ease.Linear).Unscaled();

    /// <summary>Calls <paramref name="set"/> in every frame with a number that runs from one value to the other.</summary>
    public static Tween Value(float from, float to, float seconds, Action<float> set, Component? target = null) => Of(target, seconds, () => from, set, to);

    public static Tween Value(SKColor from, SKColor to, float seconds, Action<SKColor> set, Component? target = null) =>
        Of(target, seconds, () => from, set, to);

    /// <summary>
    /// Counts in whole numbers, and calls <paramref name="show"/> in each frame in which the number has changed:
    /// <c>Tweens.Count(0, win, 1, coins => label.Text = $"{coins}", label)</c>.
    /// </summary>
    public static Tween Count(long from, long to, float seconds, Action<long> show, Component? target = null)
    {
        long? shown = null;
        return new ValueTween<long>(target, seconds, () => from, ShowIfNew, to, Between);

        void ShowIfNew(long value)
        {
            if (value == shown)
                return;
            shown = value;
            show(value);
        }

        static long Between(long start, long end, float part) => start + (long)Math.Round((end - start) * (double)part);
    }

    /// <summary>Kills all tweens of the target, or only those with the given id.</summary>
    public static void KillTweens(this Component target, string? id = null, bool complete = false) => App.Current.Tweens.Kill(target, id, complete);

    static Tween Of(Component? target, float seconds, Func<float> get, Action<float> set, float end) =>
        new ValueTween<float>(target, seconds, get, set, end, float.Lerp);

    static Tween Of(Component? target, float seconds, Func<Vector2> get, Action<Vector2> set, Vector2 end) =>
        new ValueTween<Vector2>(target, seconds, get, set, end, Vector2.Lerp);

    static Tween Of(Component? target, float seconds, Func<SKColor> get, Action<SKColor> set, SKColor end) =>
        new ValueTween<SKColor>(target, seconds, get, set, end, LerpColour);

    internal static SKColor LerpColour(SKColor from, SKColor to, float part)
    {
        byte Between(byte a, byte b) => (byte)Math.Clamp(a + (b - a) * part + .5f, 0, 255);
        return new(Between(from.Red, to.Red), Between(from.Green, to.Green), Between(from.Blue, to.Blue), Between(from.Alpha, to.Alpha));
    }
}
