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
        foreach (var picture in wardrobe(season))
            if (Find(picture.on)?.Children[0] is { } below) PutOn(below, picture);
        if (season.falls != "") Wear(Object, Sparkle.Falling(season.falls, season.fallsPerSecond));
    }

    // What is called alike stands for the same thing at every fair: the great tent by the sea wears what the one at home does.
    SceneObject? Find(string picture) => Object.Children.FirstOrDefault(child => Path.GetFileName(child.Name) == Path.GetFileName(picture));

    void PutOn(SceneObject below, Ornament ornament)
    {
        Wear(below, new SceneObject { X = ornament.x, Y = ornament.y, Scale = ornament.scale, Children = [MapHabits.Build(ornament)] });
    }

    void Wear(SceneObject place, SceneObject piece)
    {
        piece.Opacity = 0;
        piece.FadeTo(1, AppearSeconds).Delay(worn.Count * Gap);
        place.Add(piece);
        worn.Add(piece);
    }
}
