namespace Hopreel.Common.Ui.Map;

/// <summary>
/// Puts the season's ornaments on the pictures of its object. The ornaments are there from the start, or fade in if their content bundle arrives later.
/// </summary>
/// <param name="seconds">Returns the seconds in which each ornament fades in; 0 while the player is not looking.</param>
sealed class SeasonalOrnaments(Func<MapDressing, Ornament[]> ornamentsOf, Func<float> seconds) : Component
{
    /// <summary>Delay from one ornament to the next, as a share of the time in which one ornament fades in.</summary>
    const float Gap = .12f;

    /// <summary>Delay before the first ornament, as a share of the time in which one ornament fades in. Only the snow falls during this delay.</summary>
    const float Snow = .6f;

    readonly List<SceneObject> worn = [];
    MapDressing? season;

    protected override void OnEnable()
    {
        AssetBundlesLoader.Instance.OnAssetBundleLoad += Change;
        if (ChangeSeason())
            AddOrnaments(0);
    }

    protected override void OnDisable()
    {
        if (AssetBundlesLoader.HasInstance)
            AssetBundlesLoader.Instance.OnAssetBundleLoad -= Change;
        // Forgets the season if its ornaments are not there yet, because their pictures are still being prepared. They are then added the next time that the
        // object becomes active.
        if (worn.Count == 0)
            season = null;
    }

    void Change(string bundle)
    {
        if (ChangeSeason())
            Run(AddOrnamentsWhenReady());
    }

    // Removes the old ornaments if the season has changed. Returns whether there are new ornaments to add.
    bool ChangeSeason()
    {
        var next = MapDressing.Current;
        if (next == season)
            return false;
        season = next;
        foreach (var old in worn)
            old.Destroy();
        worn.Clear();
        StopRoutines();
        return season != null;
    }

    IEnumerator<Wait> AddOrnamentsWhenReady()
    {
        yield return Wait.For(App.Art.Preload(ornamentsOf(season!).Select(picture => picture.name)));
        AddOrnaments(seconds());
    }

    void AddOrnaments(float length)
    {
        if (season!.falls != "")
            Appear(Object.Add(Sparkle.Falling(season.falls, season.fallsPerSecond)), 0);
        foreach (var picture in ornamentsOf(season))
            if (picture.PutOn(Object) is { } piece)
                Appear(piece, (Snow + worn.Count * Gap) * length);

        void Appear(SceneObject piece, float delay)
        {
            worn.Add(piece);
            if (length == 0)
                return;
            piece.Opacity = 0;
            piece.FadeTo(1, length).Ease(Ease.InOutSine).Delay(delay);
        }
    }
}
