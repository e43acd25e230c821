namespace Hopreel.Tests.Taps;

/// <summary>Finds what can be touched, and likes best what it has touched least: so it comes everywhere.</summary>
sealed class Finger(Random random)
{
    readonly Dictionary<string, int> touched = [];

    /// <summary>Something that lies open on the canvas, whether it answers or not; null when nothing does.</summary>
    public SceneObject? Choose()
    {
        var open = App.Root.GetAllBelow<IPressable>().OfType<Component>().Select(target => target.Object)
            .Where(target => Touches.ObjectAt(Host.Middle(target))?.GetAbove<IPressable>() is Component found && found.Object == target).ToArray();
        if (open.Length == 0) return null;
        double left = open.Sum(Appeal) * random.NextDouble();
        var chosen = open.FirstOrDefault(target => (left -= Appeal(target)) <= 0) ?? open[^1];
        touched[Describe(chosen)] = touched.GetValueOrDefault(Describe(chosen)) + 1;
        return chosen;
    }

    /// <summary>Its name, in which window.</summary>
    public static string Describe(SceneObject target) => $"{target.GetAbove<UIBaseWindow>()?.Name}: {target.Name}";

    double Appeal(SceneObject target) => 1.0 / (1 + touched.GetValueOrDefault(Describe(target)));
}
