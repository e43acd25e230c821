namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>
/// A list whose rows come from elsewhere, mostly from the game server. The list sends its request whenever it becomes visible. It repeats the request until an
/// answer comes, and every few seconds if it <see cref="KeepsUpdating"/>. In place of rows it can say that it is waiting, that there are no rows, or that no
/// answer came, with a button to try again. For rows that the game has itself, call only <see cref="Refresh"/>.
/// </summary>
public sealed class RequestedList<TRow, TData> : SceneObject
    where TRow : SceneObject, IView<TData>, new()
{
    /// <summary>Seconds until the list shows that it is waiting for an answer. Most answers come earlier.</summary>
    const float WaitIconDelay = .3f;

    /// <summary>Seconds between an answer and the next request. This pause doubles each time that no answer comes.</summary>
    const float RequestInterval = 10;

    /// <summary>Maximum seconds between two requests while no answer comes.</summary>
    const float MaxRequestInterval = 160;

    readonly ContentCover cover = new() { Active = false };
    Func<IEnumerator<Wait>>? fetch;
    bool isOutdated;

    /// <summary>Tag of the player who used the game when the list last sent its request.</summary>
    string player = "";

    public RequestedList(float width, float height, float gap = 14)
    {
        (Width, Height) = (width, height);
        Add(Rows = new(width, height, gap) { Anchor = Anchor.Fill });
        Add(cover);
    }

    public LongList<TRow, TData> Rows { get; }

    /// <summary>The height that the list would need to show all its rows. If it shows a message in place of rows, the height of the message.</summary>
    public float FullHeight => Rows.Active ? Rows.Content!.Height : cover.Height;

    /// <summary>What to show if there are no rows: the key of a text, and an icon.</summary>
    public required (string TextKey, string Icon) EmptyMessage { get; set; }

    /// <summary>Whether the rows can change while the player looks at them, as in a ranking. The list then keeps repeating its request.</summary>
    public bool KeepsUpdating { get; init; }

    // Whether the player can see the list. A window with a panel is transparent while another panel is in front of it.
    bool IsSeen => GetInParents<UIBaseWindow>() is not { Opacity: 0 };

    // Whether the player is touching the list, or an animation plays in place of the list. The rows must not change then.
    bool IsInUse => App.Touches.HasTouchOn(Rows) || !(Rows.Active || cover.Active);

    /// <summary>Sets the request to send from now on, and how to get the rows from its answer. Sends it now if the list is visible.</summary>
    public void Request<TAnswer>(Func<IPending<TAnswer>> sendRequest, Func<TAnswer, IReadOnlyList<TData>> rows)
        where TAnswer : class
    {
        fetch = () => Fetch(sendRequest, rows);
        // The rows of an earlier request may belong to something else, such as another clan.
        Rows.Show([]);
        Request();
    }

    /// <summary>Sends the request again, if the list is visible.</summary>
    public void Request()
    {
        // The rows still belong to the earlier request, such as another search.
        Rows.Interactable = false;
        Send();
    }

    /// <summary>
    /// Call this when the rows have changed. A list that <see cref="KeepsUpdating"/> repeats its request as soon as the player can see the list. Until the answer
    /// comes, it shows the old rows, with what the game knows itself, such as the player's new name.
    /// </summary>
    public void MarkOutdated()
    {
        isOutdated = true;
        Rows.Refresh();
    }

    /// <summary>Shows these rows without a request, and keeps the scroll position.</summary>
    public void Refresh(IReadOnlyList<TData> all)
    {
        ShowRowsOrMessage(all);
        if (Rows.Active)
            Rows.Refresh(all);
    }

    protected override void OnEnable() => Send();

    void Send()
    {
        // Stops waiting for the previous request. Otherwise its answer would be taken for the answer to the new request.
        StopRoutines();
        if (IsRunning && fetch != null)
            Run(fetch());
    }

    IEnumerator<Wait> Fetch<TAnswer>(Func<IPending<TAnswer>> sendRequest, Func<TAnswer, IReadOnlyList<TData>> rows)
        where TAnswer : class
    {
        isOutdated = false;
        var request = sendRequest();
        double late = App.Clock.RealNow + WaitIconDelay;
        // Rows from an earlier answer to this request stay until the new request ends, and the player can use them. Those of another request or another player,
        // such as that player's friends, stay only until the wait icon appears, and cannot be tapped.
        bool keepsRows = Rows.Interactable = Rows.Interactable && Rows.Active && player == AppUtils.GetUserTag();
        player = AppUtils.GetUserTag();
        float before = Rows.Content!.Y;
        yield return Wait.Until(() => keepsRows ? request.IsDone && !IsInUse : request.IsDone || App.Clock.RealNow >= late);
        if (!request.IsDone)
        {
            Rows.Active = false;
            cover.ShowWaiting();
            yield return Wait.For(request);
        }
        var all = request.Result is { } answer ? rows(answer) : null;
        ShowRowsOrMessage(all);
        // If the player has scrolled meanwhile, the list stays there.
        if (Rows.Active && keepsRows && Rows.Content.Y != before)
            Rows.Refresh(all!);
        else if (Rows.Active)
            Rows.Show(all!);
        if (KeepsUpdating || all == null)
            yield return Wait.For(Run(RepeatRequest(sendRequest, rows)));
    }

    IEnumerator<Wait> RepeatRequest<TAnswer>(Func<IPending<TAnswer>> sendRequest, Func<TAnswer, IReadOnlyList<TData>> rows)
        where TAnswer : class
    {
        for (float pause = RequestInterval; ; )
        {
            double latest = App.Clock.RealNow + pause;
            yield return Wait.Until(() => (isOutdated || App.Clock.RealNow >= latest) && IsSeen);
            isOutdated = false;
            var request = sendRequest();
            yield return Wait.For(request);
            pause = request.Result == null ? Math.Min(pause * 2, MaxRequestInterval) : RequestInterval;
            if (request.Result is not { } answer)
                continue;
            yield return Wait.Until(() => !IsInUse);
            Refresh(rows(answer));
            if (!KeepsUpdating)
                yield break;
        }
    }

    // Shows the rows or, if there are none, a message in their place. The parameter is null if no answer came.
    void ShowRowsOrMessage(IReadOnlyList<TData>? all)
    {
        Rows.Active = all is { Count: > 0 };
        Rows.Interactable = true;
        cover.Active = !Rows.Active;
        if (all == null)
            cover.ShowNoConnection(Request);
        else if (all.Count == 0)
            cover.ShowMessage(EmptyMessage.TextKey, EmptyMessage.Icon);
    }
}
