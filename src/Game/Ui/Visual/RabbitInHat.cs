using Hopreel.Engine.Motion;

namespace Hopreel.Game.Ui.Visual;

/// <summary>A rabbit that looks out of its hat.</summary>
public sealed class RabbitInHat() : Skeleton("rabbit")
{
    static readonly string[] idles = ["idle", "watch1", "watch2"];

    /// <summary>It looks here and there, until it is given something else to do.</summary>
    public void Idle()
    {
        Player.ClearCompletionHandlers();
        Look();
        Player.Completed += clip =>
        {
            if (idles.Contains(clip)) Look();
        };
    }

    void Look() => Player.Play(idles[App.Random.Range(0, idles.Length)]);
}
