using System.Numerics;
using Hopreel.Engine.Interface;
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

    public static Tween ScaleTo(this SceneObject target, float scale, float seconds) =>
        Of(target, seconds, () => new Vector2(target.ScaleX, target.ScaleY), value => (target.ScaleX, target.ScaleY) = (value.X, value.Y), new(scale));

    public static Tween RotateTo(this SceneObject target, float degrees, float seconds) =>
        Of(target, seconds, () => target.Rotation, value => target.Rotation = value, degrees);

    public static Tween FadeTo(this SceneObject target, float opacity, float seconds) =>
        Of(target, seconds, () => target.Opacity, value => target.Opacity = value, opacity);

    public static Tween ResizeTo(this SceneObject target, float width, float height, float seconds) =>
        Of(target, seconds, () => new Vector2(target.Width, target.Height), value => (target.Width, target.Height) = (value.X, value.Y), new(width, height));

    public static Tween FillTo(this Image target, float amount, float seconds) =>
        Of(target, seconds, () => target.FillAmount, value => target.FillAmount = value, amount);

    public static Tween TintTo(this Image target, SKColor tint, float seconds) =>
        new ValueTween<SKColor>(target, seconds, () => target.Tint, value => target.Tint = value, tint, Mix);

    /// <summary>Along a smooth line through world places, beginning where the target is.</summary>
    public static Tween MoveAlong(this SceneObject target, float seconds, params Vector2[] places)
    {
        Vector2[] line = [];
        return new ValueTween<float>(target, seconds, () =>
        {
            line = [target.WorldPosition, .. places];
            return 0;
        }, part => target.WorldPosition = At(line, part), 1, float.Lerp);
    }

    /// <summary>Any number.</summary>
    public static Tween Value(float from, float to, float seconds, Action<float> set, Component? target = null) =>
        new ValueTween<float>(target, seconds, () => from, set, to, float.Lerp);

    /// <summary>Kills every tween of that name.</summary>
    public static void Kill(string id, bool complete = false)
    {
        foreach (var tween in App.Current.Tweens.Playing.Where(tween => tween.Name == id).ToArray()) tween.Kill(complete);
    }

    static Tween Of(SceneObject target, float seconds, Func<float> get, Action<float> set, float end) =>
        new ValueTween<float>(target, seconds, get, set, end, float.Lerp);

    static Tween Of(SceneObject target, float seconds, Func<Vector2> get, Action<Vector2> set, Vector2 end) =>
        new ValueTween<Vector2>(target, seconds, get, set, end, Vector2.Lerp);

    static SKColor Mix(SKColor from, SKColor to, float part)
    {
        byte Between(byte a, byte b) => (byte)Math.Clamp(a + (b - a) * part, 0, 255);
        return new(Between(from.Red, to.Red), Between(from.Green, to.Green), Between(from.Blue, to.Blue), Between(from.Alpha, to.Alpha));
    }

    static Vector2 At(Vector2[] line, float part)
    {
        float place = Math.Clamp(part, 0, 1) * (line.Length - 1);
        int from = Math.Min((int)place, line.Length - 2);
        float t = place - from, square = t * t, cube = square * t;
        Vector2 a = line[Math.Max(from - 1, 0)], b = line[from], c = line[from + 1], d = line[Math.Min(from + 2, line.Length - 1)];
        return .5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * square + (3 * b - a - 3 * c + d) * cube);
    }
}
