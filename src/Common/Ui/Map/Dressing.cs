namespace Hopreel.Common.Ui.Map;

/// <summary>Dresses the pictures on an object for the season: before they are seen, or softly when there is something to wear only later.</summary>
/// <param name="seconds">In which each piece then appears; 0 while nobody looks.</param>
sealed class Dressing(Func<MapDressing, Ornament[]> wardrobe, Func<float> seconds) : Component
{
    /// <summary>How much later than the one before each comes, and how long it only snows, as shares of these seconds.</summary>
    const float Gap = .12f, Snow = .6f;

    readonly List<SceneObject> worn = [];
    MapDressing? season;

    protected override void OnEnable()
    {
        AssetBundlesLoader.Instance.OnAssetBundleLoad += Change;
        if (IsNew()) Dress(0);
    }

    protected override void OnDisable()
    {
        if (AssetBundlesLoader.HasInstance) AssetBundlesLoader.Instance.OnAssetBundleLoad -= Change;
        // What was still being drawn is put on the next time.
        if (worn.Count == 0) season = null;
    }

    void Change(string bundle)
    {
        if (IsNew()) Run(Draw());
    }

    // Whether there is something else to wear than what it took off.
    bool IsNew()
    {
        var next = MapDressing.Current;
        if (next == season) return false;
        season = next;
        foreach (var old in worn) old.Destroy();
        worn.Clear();
        StopRoutines();
        return season != null;
    }

    IEnumerator<Wait> Draw()
    {
        yield return Wait.For(App.Art.Preload(wardrobe(season!).Select(picture => picture.name)));
        Dress(seconds());
    }

    void Dress(float length)
    {
        if (season!.falls != "") Appear(Object.Add(Sparkle.Falling(season.falls, season.fallsPerSecond)), 0);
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
