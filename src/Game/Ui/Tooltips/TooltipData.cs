namespace Hopreel.Game.Ui.Tooltips;

/// <summary>Something that the player is told or asked on the map when its time has come.</summary>
public abstract class TooltipData(string name, Func<GameController, bool> isDue)
{
    const int DaysApart = 3;

    /// <summary>How often at most, with some days between.</summary>
    public int Times { get; init; } = 1;

    /// <summary>What it says or opens, by which it is also remembered.</summary>
    protected string Name { get; } = name;

    /// <summary>Whether what it needs is there.</summary>
    protected abstract bool CanShow { get; }

    static Dictionary<string, TooltipsData.Shown> Shown => StorageController.Part<TooltipsData>().shown;

    public bool IsReady(GameController game)
    {
        if (!isDue(game) || !CanShow) return false;
        return !Shown.TryGetValue(Name, out var shown)
            || shown.times < Times && DateTimeUtils.GetCurrentTime() - shown.lastTime >= DaysApart * DateTimeUtils.SECONDS_IN_DAY;
    }

    public void Show()
    {
        var shown = Shown.GetValueOrDefault(Name);
        Shown[Name] = new() { times = shown.times + 1, lastTime = DateTimeUtils.GetCurrentTime() };
        OnShow();
    }

    protected abstract void OnShow();
}
