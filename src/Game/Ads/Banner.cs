using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Ads;

/// <summary>
/// A bird pulls this banner across the map once, to tell the player about today's acts (short shows in place of ads). A tap opens the window with the
/// acts.
/// </summary>
sealed class Banner : SceneObject
{
    /// <summary>Seconds from the player's arrival on the map until the banner may appear.</summary>
    public const float Delay = 20;

    /// <summary>Seconds for which the player must have seen the map before the banner appears.</summary>
    public const float QuietSeconds = 2;

    const float FlightSeconds = 13,
        StartX = -1200,
        SkyY = 500,
        BirdX = 385,
        WordsX = -40;

    public Banner()
    {
        (X, Y) = (StartX, SkyY);
        var cloth = new Button("acts/banner") { Name = "Banner", WhenClicked = Open };
        cloth.Add(
            new Caption("DailyAds.Banner", Styles.Body with { Size = 46 })
            {
                X = WordsX,
                Y = -2,
                Width = 470,
                Height = 70,
            }
        );
        Add(new SceneObject { Components = [new Bobbing { Reach = 16, Seconds = 3 }], Children = [cloth, new Bird { X = BirdX }] });
    }

    static void Open()
    {
        AdvertisementManager.Instance.Report(PlayType.OnMapSceneDailyAds, "Banner", 4);
        UIMainController.Open<UIDailyRewardsWithWatchingAdsPopup>();
    }

    protected override void OnStart() => this.MoveXTo(-StartX, FlightSeconds).Ease(Ease.Linear).OnComplete(Destroy);
}
