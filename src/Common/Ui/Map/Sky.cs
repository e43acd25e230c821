using Hopreel.Common.Ui.Map.Habits;
using Hopreel.Common.Ui.Map.Travel;

namespace Hopreel.Common.Ui.Map;

/// <summary>Lets things such as birds pass over the fair now and then, one at a time and only while the player sees the map.</summary>
sealed class Sky : SceneObject
{
    const float MinPauseSeconds = 15,
        MaxPauseSeconds = 35;

    /// <summary>Horizontal distance from the middle, in world units, at which passing objects are out of view.</summary>
    const float Outside = 8;

    const int Rockets = 3,
        Letters = 5,
        StarSounds = 3;

    const float RocketGap = .6f,
        StarVolume = .4f;

    readonly SceneObject near;
    readonly Sight[] sights;
    int stars;

    /// <param name="near">The layer for birds and paper planes, in front of the tents.</param>
    public Sky(SceneObject near, Sight[] sights)
    {
        (this.near, this.sights, Anchor) = (near, sights, Anchor.Fill);
        if (sights.Length > 0)
            AddComponent(new RandomTimer(MinPauseSeconds, MaxPauseSeconds, Show));
    }

    void Show()
    {
        if (!UIMainController.Instance.IsHomeInFront)
            return;
        switch (sights[App.Random.Range(0, sights.Length)])
        {
            case Sight.ShootingStar:
                PassShootingStar();
                break;
            case Sight.Bird:
                PassBird();
                break;
            case Sight.PaperPlane:
                PassPaperPlane();
                break;
            case Sight.Fireworks:
                LightFireworks();
                break;
        }
    }

    void PassShootingStar()
    {
        const float seconds = 1.1f,
            whistle = .2f;
        Pass(this, new Image("kit/spark"), seconds, new(-4.5f, 8.2f), new(1, 7.5f), new(4.6f, 2)).Insert(0, Sparkle.Trail());
        new Sequence(this).Wait(seconds - whistle).Call(() => AudioManager.PlaySceneSound($"mapStarFallen{stars++ % StarSounds + 1}", StarVolume));
    }

    void PassBird() => Pass(near, new Bird(), 10, new(-Outside, 4), new(-2, 9), new(1, 2), new(Outside, 8)).AddComponent(new NoticedByCharacters());

    // Lets a paper plane fly a loop. A tap on the plane opens a letter.
    void PassPaperPlane()
    {
        var plane = new Button("world/paper-plane")
        {
            Name = "Paper plane",
            Scale = 1.2f,
            Silent = true,
        };
        plane.Clicked += () => OpenLetter(plane);
        Pass(near, plane, 9, new(-Outside, 2), new(17, 4), new(-17, 11), new(Outside, 4));
    }

    void LightFireworks()
    {
        var show = new Sequence(this);
        for (int i = 0; i < Rockets; i++)
            show.Call(() => Fireworks.Launch(this, new(App.Random.Range(-2f, 2), 1), new(App.Random.Range(-3f, 3), App.Random.Range(4.5f, 7)))).Wait(RocketGap);
    }

    static SceneObject Pass(SceneObject layer, SceneObject flyer, float seconds, Vector2 from, params Vector2[] places)
    {
        // The curve moves a parent object, so that the flying object can have a motion of its own.
        var holder = layer.Add(new SceneObject { WorldPosition = from, Children = [flyer] });
        holder.CurveTo(places, seconds, faceDirection: true).OnComplete(holder.Destroy);
        return holder;
    }

    void OpenLetter(SceneObject plane)
    {
        AudioManager.PlaySceneSound("page");
        var flight = UIMainController.Window<UIFlyToolPopup>();
        flight.SetData(plane, plane, this);
        flight.OpenPopup(_ => UIInformationWindowPopup.Tell($"Map.Letter.{App.Random.Range(1, Letters + 1)}"));
    }
}
