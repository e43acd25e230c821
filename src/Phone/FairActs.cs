namespace Hopreel.Phone;

/// <summary>
/// Shows acts in place of ads. Acts are short shows of the fair (the game's map). They are part of the game, so nothing is downloaded
/// and players are not tracked.
/// </summary>
/// <param name="acts">Template names of the acts that the player can ask for.</param>
/// <param name="interlude">Template name of the act that is shown without being asked for.</param>
/// <param name="fails">Makes every request fail, to test how the game handles that.</param>
public sealed class FairActs(string[] acts, string interlude, bool fails) : IAdvertisement
{
    static readonly PerRun<string> last = new(() => "");

    public void Show(AdKind kind, Action<AdStatus> report)
    {
        if (!fails && App.Templates.Build(kind == AdKind.Rewarded ? Next() : interlude) is { } act)
            App.Root.Add(new ActPlayer(act, kind, report));
        else
            report(AdStatus.Failed);
    }

    // Chooses an act at random, but never the same act twice in a row.
    string Next()
    {
        var others = acts.Where(act => act != last.Value).ToArray();
        return last.Value = others[App.Random.Range(0, others.Length)];
    }
}
