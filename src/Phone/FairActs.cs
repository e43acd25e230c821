namespace Hopreel.Phone;

/// <summary>Shows short acts of the fair in place of ads. Nothing comes from anywhere, and nobody is followed.</summary>
/// <param name="acts">Names of their templates.</param>
/// <param name="fails">No act can be had, to try what the game says then.</param>
public sealed class FairActs(string[] acts, bool fails) : IAdvertisement
{
    static readonly PerRun<string> last = new(() => "");

    public void Show(AdKind kind, Action<AdStatus> report)
    {
        if (fails)
        {
            report(AdStatus.Failed);
            return;
        }
        // Another one each time.
        var others = acts.Where(name => name != last.Value).ToArray();
        last.Value = others[App.Random.Range(0, others.Length)];
        App.Root.Add(new Stage(App.Templates.Build(last.Value)!, kind, report));
    }
}
