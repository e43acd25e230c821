namespace Hopreel.Phone;

/// <summary>Shows short acts of the fair in place of ads. Nothing comes from anywhere, and nobody is followed.</summary>
/// <param name="acts">Names of their templates.</param>
/// <param name="interlude">The one that comes by itself.</param>
/// <param name="fails">No act can be had, to try what the game says then.</param>
public sealed class FairActs(string[] acts, string interlude, bool fails) : IAdvertisement
{
    static readonly PerRun<string> last = new(() => "");

    public void Show(AdKind kind, Action<AdStatus> report)
    {
        if (!fails && App.Templates.Build(kind == AdKind.Rewarded ? Next() : interlude) is { } act) App.Root.Add(new Stage(act, kind, report));
        else report(AdStatus.Failed);
    }

    // Another one each time.
    string Next()
    {
        var others = acts.Where(act => act != last.Value).ToArray();
        return last.Value = others[App.Random.Range(0, others.Length)];
    }
}
