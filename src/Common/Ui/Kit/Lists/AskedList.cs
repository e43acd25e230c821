namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>
/// Rows that somebody else has, such as the game server. It asks whenever it comes into view, and goes on asking while one looks if it
/// stays fresh or no answer came. While one waits, when there is nothing and when no answer came, it says so, and lets the player ask again.
/// What the game has itself is shown by <see cref="Refresh"/> alone.
/// </summary>
public sealed class AskedList<TRow, TData> : SceneObject where TRow : SceneObject, IView<TData>, new()
{
    /// <summary>Seconds in which most answers come. Nobody needs to be told that he waits so long.</summary>
    const float Moment = .3f;

    /// <summary>Seconds from an answer to the next question. Who hears nothing waits longer each time.</summary>
    const float Pause = 10, LongestPause = 160;

    readonly ContentCover cover = new() { Active = false };
    Func<IEnumerator<Wait>>? fetch;
    double next;

    public AskedList(float width, float height, float gap = 14)
    {
        (Width, Height) = (width, height);
        Add(Rows = new(width, height, gap) { Anchor = Anchor.Fill });
        Add(cover);
    }

    public LongList<TRow, TData> Rows { get; }

    /// <summary>How high it would be with all its rows in view, or with just the words that stand there.</summary>
    public float WholeHeight => Rows.Active ? Rows.Content!.Height : cover.Height;

    /// <summary>What stands there when there are none: the key of a text, and an icon.</summary>
    public required (string TextKey, string Icon) Empty { get; set; }

    /// <summary>Others change it while one looks, such as a ranking.</summary>
    public bool StaysFresh { get; init; }

    // Another window may be in front of its own.
    bool IsSeen => GetAbove<UIBaseWindow>() is not { Opacity: 0 };

    // Somebody touches it, or something plays in its place.
    bool IsInUse => App.Touches.AreOn(Rows) || !(Rows.Active || cover.Active);

    /// <summary>What to ask from now on, and which part of the answer the rows are.</summary>
    public void Ask<TAnswer>(Func<IPending<TAnswer>> question, Func<TAnswer, IReadOnlyList<TData>> rows) where TAnswer : class
    {
        fetch = () => Fetch(question, rows);
        Ask();
    }

    /// <summary>Asks once more, if it is in view.</summary>
    public void Ask()
    {
        // An answer to what was asked before would be taken for that to the new question.
        StopRoutines();
        if (IsRunning && fetch != null) Run(fetch());
    }

    /// <summary>Something has changed: one that stays fresh asks at once, and all stays as it is until the answer comes.</summary>
    public void AskSoon() => next = 0;

    /// <summary>Shows these without asking, where the player has scrolled to.</summary>
    public void Refresh(IReadOnlyList<TData> all)
    {
        Cover(all);
        if (Rows.Active) Rows.Refresh(all);
    }

    protected override void OnEnable() => Ask();

    IEnumerator<Wait> Fetch<TAnswer>(Func<IPending<TAnswer>> question, Func<TAnswer, IReadOnlyList<TData>> rows) where TAnswer : class
    {
        var asking = question();
        double late = App.Clock.RealNow + Moment;
        // What was there before stays for that moment, but nobody should touch it any more.
        Rows.Interactable = false;
        yield return Wait.Until(() => asking.IsDone || App.Clock.RealNow >= late);
        if (!asking.IsDone)
        {
            Rows.Active = false;
            cover.Wait();
            yield return Wait.For(asking);
        }
        var all = asking.Result is { } answer ? rows(answer) : null;
        Cover(all);
        if (Rows.Active) Rows.Show(all!);
        if (StaysFresh || all == null) yield return Wait.For(Run(GoOn(question, rows)));
    }

    IEnumerator<Wait> GoOn<TAnswer>(Func<IPending<TAnswer>> question, Func<TAnswer, IReadOnlyList<TData>> rows) where TAnswer : class
    {
        for (float pause = Pause; ;)
        {
            next = App.Clock.RealNow + pause;
            yield return Wait.Until(() => App.Clock.RealNow >= next && IsSeen);
            var asking = question();
            yield return Wait.For(asking);
            pause = asking.Result == null ? Math.Min(pause * 2, LongestPause) : Pause;
            if (asking.Result is not { } answer) continue;
            yield return Wait.Until(() => !IsInUse);
            Refresh(rows(answer));
            if (!StaysFresh) yield break;
        }
    }

    // Null when no answer came.
    void Cover(IReadOnlyList<TData>? all)
    {
        Rows.Active = all is { Count: > 0 };
        Rows.Interactable = true;
        cover.Active = !Rows.Active;
        if (all == null) cover.TellNoConnection(Ask);
        else if (all.Count == 0) cover.Tell(Empty.TextKey, Empty.Icon);
    }
}
