namespace Hopreel.Tests.Taps;

/// <summary>Picks objects to touch at random. It prefers those it has touched least often, so that in time it reaches all of them.</summary>
sealed class Finger(Random random)
{
    readonly Dictionary<string, int> touched = [];

    /// <summary>An object that can be pressed and is not covered, even if it is disabled. Null if there is none.</summary>
    public SceneObject? Choose()
    {
        var open = App
            .Root.GetAllInChildren<IPressable>()
            .OfType<Component>()
            .Select(target => target.Object)
            .Where(target => Touches.ObjectAt(Host.Middle(target))?.GetInParents<IPressable>() is Component found && found.Object == target)
            .ToArray();
        if (open.Length == 0)
            return null;
        double left = open.Sum(Weight) * random.NextDouble();
        var chosen = open.FirstOrDefault(target => (left -= Weight(target)) <= 0) ?? open[^1];
        touched[Describe(chosen)] = touched.GetValueOrDefault(Describe(chosen)) + 1;
        return chosen;
    }

    /// <summary>The names of the object and of its window.</summary>
    public static string Describe(SceneObject target) => $"{target.GetInParents<UIBaseWindow>()?.Name}: {target.Name}";

    double Weight(SceneObject target) => 1.0 / (1 + touched.GetValueOrDefault(Describe(target)));
}
