namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>A rabbit that looks out of its hat.</summary>
public sealed class RabbitInHat() : Skeleton("rabbit")
{
    static readonly string[] idles = ["idle", "watch1", "watch2"];

    /// <summary>Makes the rabbit look around whenever it plays no other clip.</summary>
    public void StartIdling()
    {
        Player.ClearCompletionHandlers();
        Look();
        Player.Completed += clip =>
        {
            if (idles.Contains(clip))
                Look();
        };
    }

    /// <summary>Plays a clip once. Then the rabbit looks around again.</summary>
    public void PlayOnce(string clip)
    {
        Player.Play(clip);
        Player.Queue(idles[0]);
    }

    /// <summary>Makes the rabbit jump when it is tapped.</summary>
    public void JumpWhenTapped() =>
        Add(
            new Button
            {
                Name = "Tap rabbit",
                Anchor = Anchor.Fill,
                Silent = true,
                WhenClicked = Jump,
            }
        );

    void Jump()
    {
        AudioManager.PlayUISound("rabbitClick");
        PlayOnce("hatjump2");
    }

    void Look() => Player.Play(idles[App.Random.Range(0, idles.Length)]);
}
