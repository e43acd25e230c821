/*
 * Looks for the MapDressing that lists the current month, on being enabled and whenever an asset
 * bundle loads. When the match changes, the old pieces are destroyed and a routine preloads the
 * new art, then puts the pieces on and fades them in.
 */
namespace Hopreel.Game.Ui.Map;

/// <summary>Dresses the pictures on an object for the season, as soon as there is something to wear.</summary>
sealed class Dressing(Func<MapDressing, Ornament[]> wardrobe) : Component
{
    const float AppearSeconds = .9f, Gap = .12f;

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
        // The same season again, or still none, leaves everything as it is.
        if (next == season) return;
        season = next;
        foreach (var old in worn) old.Destroy();
        worn.Clear();
        // A Dress still waiting for its art would otherwise add the former season's pieces.
        StopRoutines();
        if (season != null) Run(Dress(season));
    }

    IEnumerator<Wait> Dress(MapDressing season)
    {
        yield return Wait.For(App.Art.Preload(wardrobe(season).Select(picture => picture.name)));
        foreach (var picture in wardrobe(season))
            if (picture.PutOn(Object) is { } piece) Appear(piece);
        if (season.falls != "") Appear(Object.Add(Sparkle.Falling(season.falls, season.fallsPerSecond)));
    }

    void Appear(SceneObject piece)
    {
        piece.Opacity = 0;
        // Pieces appear one after another: the third finds two worn and waits .24 seconds.
        piece.FadeTo(1, AppearSeconds).Delay(worn.Count * Gap);
        worn.Add(piece);
    }
}
