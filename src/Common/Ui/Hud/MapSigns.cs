namespace Hopreel.Common.Ui.Hud;

/// <summary>
/// Shows the features' goals below the counters, one at a time and in turn. A goal with new progress comes first, and stays until its sign has shown this
/// progress.
/// </summary>
public sealed class MapSigns : SceneObject
{
    const float SecondsPerSign = 9,
        GrowSeconds = .3f;

    readonly List<GoalSign> signs = [];
    GoalSign? shown;
    double nextChangeAt;

    public MapSigns(IEnumerable<GoalSign> signs)
    {
        foreach (var sign in signs)
            AddSign(sign);
    }

    // The sign to show now. A sign is active if it has a goal to show. The sign's parent object is active only while the sign is visible.
    GoalSign? Next
    {
        get
        {
            if (shown is { Active: true } && (shown.IsFilling || shown.HasUnshownProgress))
                return shown;
            var next = shown is { Active: true } && App.Clock.Now < nextChangeAt ? shown : null;
            int last = shown == null ? -1 : signs.IndexOf(shown);
            for (int i = 1; i <= signs.Count; i++)
            {
                var sign = signs[(last + i) % signs.Count];
                if (!sign.Active)
                    continue;
                if (sign.HasUnshownProgress)
                    return sign;
                next ??= sign;
            }
            return next;
        }
    }

    public void AddSign(GoalSign sign)
    {
        signs.Add(sign);
        Add(new SceneObject { Active = false, Children = [sign] });
    }

    /// <summary>Shows a sign now, so that a bubble can point at it.</summary>
    public void ShowNow(GoalSign sign)
    {
        nextChangeAt = App.Clock.Now + SecondsPerSign;
        Change(sign);
    }

    // Shows the next sign when it is time. Waits while the player reads something else, such as a bubble.
    protected override void OnUpdate()
    {
        var next = Next;
        if ((next == shown && App.Clock.Now < nextChangeAt) || !UIGameWindow.IsQuiet)
            return;
        nextChangeAt = App.Clock.Now + SecondsPerSign;
        Change(next);
    }

    void Change(GoalSign? next)
    {
        if (next == shown)
            return;
        if (shown != null)
            shown.Parent!.Active = false;
        shown = next;
        if (shown == null)
            return;
        shown.Parent!.Active = true;
        shown.Parent.ScaleFrom(.7f, GrowSeconds).Ease(Ease.OutBack);
    }
}
