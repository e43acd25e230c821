namespace Hopreel.Phone;

/// <summary>Shows short acts of the fair in place of ads. Nothing comes from anywhere, and nobody is followed.</summary>
/// <param name="acts">Names of their templates.</param>
/// <param name="fails">No act can be had, to try what the game says then.</param>
public sealed class FairActs(string[] acts, bool fails) : IAdvertisement
{
    public void Show(AdKind kind, Action<AdStatus> report)
    {
        if (!fails && App.Templates.Build(acts[App.Random.Range(0, acts.Length)]) is { } act) App.Root.Add(new Stage(act, kind, report));
        else report(AdStatus.Failed);
    }
}
