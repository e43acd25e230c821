namespace Hopreel.Common.Ui.Map;

/// <summary>Dresses the pictures on an object for the season, as soon as there is something to wear.</summary>
/// <param name="seconds">In which each piece appears; 0 while nobody looks.</param>
sealed class Dressing(Func<MapDressing, Ornament[]> wardrobe, Func<float> seconds) : Component
{
    /// <summary>How much later than the one before each comes, and how long it only snows, as shares of these seconds.</summary>
    const float Gap = .12f, Snow = .6f;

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
        var next = MapDressing.Current;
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
        float length = seconds();
        if (season.falls != "") Appear(Object.Add(Sparkle.Falling(season.falls, season.fallsPerSecond)), 0);
        foreach (var picture in wardrobe(season))
            if (picture.PutOn(Object) is { } piece) Appear(piece, (Snow + worn.Count * Gap) * length);

        void Appear(SceneObject piece, float delay)
        {
            worn.Add(piece);
            if (length == 0) return;
            piece.Opacity = 0;
            piece.FadeTo(1, length).Ease(Ease.InOutSine).Delay(delay);
        }
    }
}
