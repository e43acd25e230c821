using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Tooltips;

/// <summary>A message or a question that the player gets on the map when a condition is met.</summary>
public abstract class TooltipData(string name, Func<GameController, bool> isDue)
{
    /// <summary>If several tooltips are due, the most important one comes first.</summary>
    public Importance Importance { get; init; } = Importance.Normal;

    /// <summary>How many times the tooltip is shown at most.</summary>
    public int MaxTimes { get; init; } = 1;

    /// <summary>How many days must pass before the tooltip is shown again.</summary>
    public int MinDaysBetween { get; init; } = 3;

    /// <summary>The key of the tooltip's text, or the name of its window. The saved game also refers to the tooltip by this name.</summary>
    protected string Name { get; } = name;

    /// <summary>Whether everything that the tooltip needs is there, such as the object that its bubble points at.</summary>
    protected abstract bool CanShow { get; }

    static Dictionary<string, TooltipsData.Shown> Shown => StorageController.Part<TooltipsData>().shown;

    public bool IsReady(GameController game)
    {
        if (!isDue(game) || !CanShow)
            return false;
        if (!Shown.TryGetValue(Name, out var shown))
            return true;
        // The last time lies in the future if this computer's clock was ahead then.
        long secondsBetween = Math.Abs((long)DateTimeUtils.GetCurrentTime() - shown.lastTime);
        return shown.times < MaxTimes && secondsBetween >= MinDaysBetween * DateTimeUtils.SECONDS_IN_DAY;
    }

    public void Show()
    {
        RecordShown();
        OnShow();
    }

    /// <summary>Records the tooltip as shown if it is due, because the player has just done what the tooltip would explain.</summary>
    public void MarkAsKnown(GameController game)
    {
        if (isDue(game))
            RecordShown();
    }

    protected abstract void OnShow();

    void RecordShown() => Shown[Name] = new() { times = Shown.GetValueOrDefault(Name).times + 1, lastTime = DateTimeUtils.GetCurrentTime() };
}
