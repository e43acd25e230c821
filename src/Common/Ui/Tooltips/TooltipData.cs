using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Tooltips;

/// <summary>Something that the player is told or asked on the map, once it is due.</summary>
public abstract class TooltipData(string name, Func<GameController, bool> isDue)
{
    /// <summary>If several are due, the most important one comes first.</summary>
    public Importance Importance { get; init; } = Importance.Normal;

    /// <summary>How often it is shown at most, and how many days are between two times.</summary>
    public int MaxTimes { get; init; } = 1;

    /// <inheritdoc cref="MaxTimes"/>
    public int MinDaysBetween { get; init; } = 3;

    /// <summary>The key of its text or the name of its window. The save also refers to it by this name.</summary>
    protected string Name { get; } = name;

    /// <summary>Whether everything is there that it needs, such as the object that it points at.</summary>
    protected abstract bool CanShow { get; }

    static Dictionary<string, TooltipsData.Shown> Shown => StorageController.Part<TooltipsData>().shown;

    public bool IsReady(GameController game)
    {
        if (!isDue(game) || !CanShow)
            return false;
        return !Shown.TryGetValue(Name, out var shown)
            || shown.times < MaxTimes && DateTimeUtils.GetCurrentTime() - shown.lastTime >= MinDaysBetween * DateTimeUtils.SECONDS_IN_DAY;
    }

    public void Show()
    {
        RecordShown();
        OnShow();
    }

    /// <summary>Counts it as shown if it is due, since the player has just done what it would explain.</summary>
    public void MarkAsKnown(GameController game)
    {
        if (isDue(game))
            RecordShown();
    }

    protected abstract void OnShow();

    void RecordShown() => Shown[Name] = new() { times = Shown.GetValueOrDefault(Name).times + 1, lastTime = DateTimeUtils.GetCurrentTime() };
}
