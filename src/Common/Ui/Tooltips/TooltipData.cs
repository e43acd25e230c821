using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Tooltips;

/// <summary>Something that the player is told or asked on the map when its time has come.</summary>
public abstract class TooltipData(string name, Func<GameController, bool> isDue)
{
    /// <summary>Of several that are due, the most important is told first.</summary>
    public Importance Importance { get; init; } = Importance.Usual;

    /// <summary>How often at most, and how many days lie between.</summary>
    public int Times { get; init; } = 1;

    /// <inheritdoc cref="Times"/>
    public int DaysApart { get; init; } = 3;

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
        Note();
        OnShow();
    }

    /// <summary>The player has just done what it would tell him, so nobody need.</summary>
    public void Drop(GameController game)
    {
        if (isDue(game)) Note();
    }

    protected abstract void OnShow();

    void Note() => Shown[Name] = new() { times = Shown.GetValueOrDefault(Name).times + 1, lastTime = DateTimeUtils.GetCurrentTime() };
}
