using Hopreel.Game.Guests;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// A rabbit and a bear beside the spin button, who are happy when the player wins. After a great
/// win or a new level, one of the guests (characters from the map) also appears for a moment.
/// </summary>
public sealed class Audience : SceneObject
{
    const float RabbitDistance = 420;

    /// <summary>The bear's distance from the middle. It is smaller than the rabbit's, because a balloon sways beside the bear.</summary>
    const float BearDistance = 392;

    const float Foot = -896;

    const float GuestDistance = 440,
        GuestFoot = -690,
        GuestScale = .7f,
        OffScreenX = 760;

    /// <summary>Seconds in which a guest moves onto the screen or off it.</summary>
    const float MoveSeconds = .45f;

    /// <summary>Seconds that a guest stands still behind the rabbit.</summary>
    const float StaySeconds = 2.4f;

    readonly RabbitInHat rabbit = new()
    {
        X = -RabbitDistance,
        Y = Foot,
        Scale = .6f,
    };
    readonly Skeleton bear = new("bear", "idle")
    {
        X = BearDistance,
        Y = Foot,
        Scale = .6f,
    };
    Skeleton? guest;

    public Audience()
    {
        Add(rabbit, bear);
        rabbit.StartIdling();
        rabbit.JumpWhenTapped();
        bear.Add(
            new Button
            {
                Anchor = Anchor.Fill,
                Name = "Tap bear",
                Silent = true,
                WhenClicked = Greet,
            }
        );
    }

    /// <param name="greatly">Whether the win is a great one. The bear then waves, too.</param>
    public void Cheer(bool greatly)
    {
        rabbit.PlayOnce(greatly ? "hatjump3" : "hatjump1");
        if (greatly)
            Wave();
    }

    /// <summary>
    /// Shows one of the guests for a moment after a great event. The guests on the map will celebrate the event, too, when the player is back there.
    /// </summary>
    public void CallGuest()
    {
        if (NPCController.Instance.CelebrateOnMap() is { } friend && IsActiveInTree && !guest.Exists())
            Run(ShowGuest(friend));
    }

    IEnumerator<Wait> ShowGuest(NPCConfigure friend)
    {
        yield return Wait.For(App.Art.Preload(friend.Pictures));
        guest = new Skeleton(friend.template, "win")
        {
            X = -OffScreenX,
            Y = GuestFoot,
            Scale = GuestScale,
        };
        guest.Player.Queue("idle", loop: true);
        Insert(0, guest);
        new Sequence(guest)
            .Append(guest.MoveXTo(-GuestDistance, MoveSeconds).Ease(Ease.OutBack))
            .Wait(StaySeconds)
            .Append(guest.MoveXTo(-OffScreenX, MoveSeconds).Ease(Ease.InBack))
            .OnComplete(guest.Destroy);
    }

    void Greet()
    {
        AudioManager.PlayUISound("bear");
        Wave();
    }

    void Wave()
    {
        bear.Player.Play("wave");
        bear.Player.Queue("idle", loop: true);
    }
}
