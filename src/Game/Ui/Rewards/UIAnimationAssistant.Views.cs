using System.Globalization;

namespace Hopreel.Game.Ui.Rewards;

/// <summary>Small services for views.</summary>
public sealed partial class UIAnimationAssistant
{
    /// <summary>Gives an object a new parent, and its place, size and turn as if it had just been made.</summary>
    public static void SetParentZero(SceneObject child, SceneObject parent)
    {
        parent.Add(child);
        (child.LocalPosition, child.Rotation, child.Scale) = (Vector2.Zero, 0, 1);
    }

    /// <summary>Starts all particles on an object and below it that do not play.</summary>
    public static void PlayChildParticles(SceneObject obj)
    {
        foreach (var particles in obj.GetAllBelow<Particles>())
            if (!particles.IsPlaying) particles.Play();
    }

    /// <summary>No more leave; those on their way fly on.</summary>
    public static void StopChildParticles(SceneObject obj)
    {
        foreach (var particles in obj.GetAllBelow<Particles>()) particles.Stop();
    }

    /// <summary>A number of bytes for people to read.</summary>
    public static string CountSize(long Size)
    {
        string[] units = ["Byte", "K", "M", "G"];
        double count = Size;
        int unit = 0;
        for (; count >= 1024 && unit < units.Length - 1; unit++) count /= 1024;
        return $"{count.ToString("F2", CultureInfo.CurrentCulture)} {units[unit]}";
    }
}
