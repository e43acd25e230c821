using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Map;

/// <summary>Dresses the pictures on an object for the season, as soon as there is something to wear.</summary>
sealed class Dressing(Func<MapDressing, Ornament[]> wardrobe) : Component
{
    const float AppearSeconds = .9f, Gap = .12f;

    /// <summary>The same while the player looks at the fair, where for some seconds it only snows.</summary>
    const float SoftSeconds = 2.6f, SoftGap = .3f, SnowSeconds = 1.5f;

    readonly List<SceneObject> worn = [];
    MapDressing? season;

    protected override void OnEnable()
    {
        AssetBundlesLoader.Instance.OnAssetBundleLoad += Look;
        Look("");
    }

    protected override void OnDisable()
    {
        if (AssetBundlesLoader.HasInstance) AssetBundlesLoader.Instance.OnAssetBundleLoad -= Look;
        // What was still being drawn is put on the next time.
        if (worn.Count == 0) season = null;
    }

    void Look(string bundle)
    {
        var next = AssetBundlesLoader.Instance.GetAllSettings<MapDressing>("MapDressing").FirstOrDefault(dressing => dressing.months.Contains(App.Clock.WallClock.Month));
        if (next == season) return;
        season = next;
        foreach (var old in worn) old.Destroy();
        worn.Clear();
        StopRoutines();
        if (season != null) Run(Dress(season));
    }

    IEnumerator<Wait> Dress(MapDressing season)
    {
        yield return Wait.For(App.Art.Preload(wardrobe(season).Select(picture => picture.name)));
        var (seconds, gap, start) = UIGameWindow.IsWatched ? (SoftSeconds, SoftGap, SnowSeconds) : (AppearSeconds, Gap, 0);
        if (season.falls != "") Appear(Object.Add(Sparkle.Falling(season.falls, season.fallsPerSecond)), seconds, 0);
        foreach (var picture in wardrobe(season))
            if (picture.PutOn(Object) is { } piece) Appear(piece, seconds, start + worn.Count * gap);
    }

    void Appear(SceneObject piece, float seconds, float delay)
    {
        piece.Opacity = 0;
        piece.FadeTo(1, seconds).Ease(Ease.InOutSine).Delay(delay);
        worn.Add(piece);
    }
}
