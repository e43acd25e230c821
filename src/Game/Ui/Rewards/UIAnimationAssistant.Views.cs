using System.Globalization;
using System.Runtime.CompilerServices;

namespace Hopreel.Game.Ui.Rewards;

/// <summary>Small services for views.</summary>
public sealed partial class UIAnimationAssistant
{
    static readonly PerRun<Dictionary<string, Picture>> playerPictures = new(() => []);

    /// <summary>Whom each icon shows by now: rows of a list are used again before a picture has come.</summary>
    static readonly PerRun<ConditionalWeakTable<Image, string>> shown = new(() => []);

    /// <summary>Puts a player's picture on an icon, from this run's memory or from the web. Without one, the icon stays as it is.</summary>
    /// <param name="imageIndex">The player's id in the social network.</param>
    public IEnumerator<Wait> GetUserImage(string imageIndex, Image playerIcon, string picUrl)
    {
        shown.Value.AddOrUpdate(playerIcon, imageIndex);
        if (!playerPictures.Value.TryGetValue(imageIndex, out var picture))
        {
            using var download = new Download(picUrl);
            yield return Wait.For(InvokeHelper.Instance.Run(download.Arrive()));
            if (download.Bytes is not { } bytes || !ArtStore.TryDecode(imageIndex, bytes, out picture))
            {
                App.Log.Info($"no picture of player {imageIndex}: {download.Error ?? (download.IsDone ? "it is no image" : "it stalled")}");
                yield break;
            }
            playerPictures.Value[imageIndex] = picture;
        }
        if (playerIcon.Exists() && shown.Value.TryGetValue(playerIcon, out var player) && player == imageIndex) playerIcon.Picture = picture;
    }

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
