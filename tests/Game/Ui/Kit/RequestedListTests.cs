/*
 * Checks when a RequestedList asks for data and what it shows meanwhile. Ask hands the list a
 * Question and keeps it in asked; Answer completes the newest one, steps the host and calls
 * AssertShown, which compares the scene with a fixed set of names. So the tests play the server
 * and decide when an answer comes, while the number of questions shows how often the list has
 * asked. Time passes through host.Step.
 */
namespace Hopreel.Tests.Game.Ui.Kit;

public sealed class RequestedListTests : IDisposable
{
    const string Spinner = "kit/spinner",
        TryAgain = "LostConnectionPopup.TryAgain",
        EmptyText = "This tent opens soon!";

    readonly Host host = new();
    /// <summary>
    /// In the order of asking. A test that needs an older question takes it by its index.
    /// </summary>
    readonly List<Question> asked = [];
    readonly RequestedList<Line, string> list = new(600, 900) { EmptyMessage = ("HUD.ComingSoon", "icons/mail-open") };

    /// <summary>
    /// Runs before the list is in the scene, so nothing is asked yet. Tests that need other
    /// settings build a list of their own.
    /// </summary>
    public RequestedListTests() => list.Request(Ask, answer => answer);

    public void Dispose() => host.Dispose();

    [Fact]
    public void The_list_requests_its_data_whenever_it_is_shown_and_when_the_player_taps_Try_again()
    {
        Assert.Empty(asked);
        App.Root.Add(list);
        host.Step(1);
        AssertShown(Spinner);

        // A finished question without a result counts as failed, whereas an empty array is a valid
        // answer that brings the message for an empty list.
        Answer(null, TryAgain);
        host.Tap(TryAgain).Step(1);
        Assert.Equal(2, asked.Count);
        AssertShown(Spinner);
        Answer([], EmptyText);

        list.Active = false;
        list.Active = true;
        Answer(["Ann", "Bob"], "Ann", "Bob");
        list.Active = false;
        list.Active = true;
        // The old rows stay while the server is slow. They would only disappear for a moment and come again.
        host.Step(1);
        AssertShown("Ann", "Bob");
        Answer(["Eve"], "Eve");
    }

    [Fact]
    public void The_list_repeats_a_failed_request_by_itself_until_an_answer_comes()
    {
        App.Root.Add(list);
        Answer(null, TryAgain);
        // The first repeat is due after about ten seconds. After the answer even a minute brings
        // no other request, because this list does not have KeepsUpdating.
        host.Step(11);
        Assert.Equal(2, asked.Count);
        Answer(["Ann"], "Ann");
        host.Step(60);
        Assert.Equal(2, asked.Count);
    }

    [Fact]
    public void Rows_do_not_stay_for_another_player()
    {
        App.Root.Add(list);
        Answer(["Ann"], "Ann");
        list.Active = false;
        // Changes the stored player while the list is hidden. Compare the test above, where the
        // rows of the same player stay.
        LocalStorage.Instance.SaveUserTag("MAPLE");
        list.Active = true;
        host.Step(1);
        AssertShown(Spinner);
    }

    [Fact]
    public void The_answer_to_an_earlier_request_is_not_shown()
    {
        App.Root.Add(list);
        // Replaces the first request while it is still open, so asked[0] is outdated and asked[1]
        // is the one that counts.
        list.Request(Ask, answer => answer);
        host.Step(1);
        (asked[0].Result, asked[0].IsDone) = (["Ann"], true);
        host.Step();
        AssertShown(Spinner);
        Answer(["Bob"], "Bob");
    }

    [Fact]
    public void A_list_with_KeepsUpdating_updates_while_it_is_visible_but_never_changes_a_touched_row()
    {
        var ranking = App.Root.Add(new RequestedList<Line, string>(600, 900) { KeepsUpdating = true, EmptyMessage = ("HUD.ComingSoon", "icons/mail-open") });
        ranking.Request(Ask, answer => answer);
        string[] all = [.. Enumerable.Range(0, 100).Select(number => $"{number}")];
        Answer(all);
        ranking.Rows.ScrollTo(50);
        // Stays just below the ten seconds between updates; the next two seconds cross them.
        host.Step(9);
        Assert.Single(asked);
        host.Step(2);
        Assert.Equal(2, asked.Count);

        var (row, place) = (host.Find("50")!, ranking.Rows.Content!.Y);
        host.Down(Host.Middle(row)).Step();
        all[50] = "Eve";
        // No name is expected, as the numbers are not among those AssertShown looks for. If the
        // touched row had changed, "Eve" would be found and the check would fail.
        Answer(all);
        Assert.Equal("50", row.Name);
        host.Up(Host.Middle(row)).Step().Step();
        // The same row object takes the new data once the finger is up, and the list has not
        // scrolled.
        Assert.Equal(("Eve", place), (row.Name, ranking.Rows.Content.Y));

        // Without an answer the rows stay, and the list asks at intervals that double up to 160 seconds.
        foreach (int pause in (int[])[10, 20, 40, 80, 160, 160])
        {
            // Each round stops a second before the pause ends, then goes a second beyond it. The
            // failed answer at its end lengthens the next pause.
            int before = asked.Count;
            host.Step(pause - 1);
            Assert.Equal(before, asked.Count);
            host.Step(2);
            Assert.Equal(before + 1, asked.Count);
            // After a failure the rows stay and "Try again" does not replace them.
            Answer(null, "Eve");
        }
        Assert.Equal("Eve", row.Name);
        ranking.Active = false;
        host.Step(400);
        // Two questions from before the loop and six from its rounds. While hidden the list asks
        // nothing, though 400 seconds exceed the longest pause twice.
        Assert.Equal(8, asked.Count);
    }

    [Fact]
    public void Rows_that_change_during_a_request_are_requested_again_at_once()
    {
        var ranking = App.Root.Add(new RequestedList<Line, string>(600, 900) { KeepsUpdating = true, EmptyMessage = ("HUD.ComingSoon", "icons/mail-open") });
        ranking.Request(Ask, answer => answer);
        // The first question is still open here. Its answer is shown all the same, but the second
        // question follows at the next step instead of ten seconds later.
        ranking.MarkOutdated();
        Answer(["Ann"], "Ann");
        host.Step();
        Assert.Equal(2, asked.Count);
        Answer(["Bob"], "Bob");
        host.Step(9);
        Assert.Equal(2, asked.Count);
    }

    [Fact]
    public void Rows_do_not_wait_for_the_next_answer_to_show_another_language()
    {
        App.Root.Add(list);
        string[] rows = ["Ann"];
        Answer(rows, "Ann");
        // Changes the very array that was the answer, so "Eve" can appear only if the list reads
        // its data again.
        rows[0] = "Eve";
        Language.SwitchLanguage(LanguageCode.DE);
        AssertShown("Eve");
    }

    [Fact]
    public void Local_data_is_shown_without_a_request()
    {
        var own = App.Root.Add(new RequestedList<Line, string>(600, 900) { EmptyMessage = ("HUD.ComingSoon", "icons/mail-open") });
        own.Refresh([]);
        AssertShown(EmptyText);
        own.Refresh(["Ann"]);
        host.Step(1);
        AssertShown("Ann");
    }

    Question Ask()
    {
        asked.Add(new());
        return asked[^1];
    }

    /// <summary>
    /// Sets the result before IsDone, so a finished question already has its answer.
    /// </summary>
    void Answer(string[]? answer, params string[] shown)
    {
        (asked[^1].Result, asked[^1].IsDone) = (answer, true);
        host.Step();
        AssertShown(shown);
    }

    void AssertShown(params string[] expected)
    {
        var words = App.Root.GetAllInChildren<Label>().Select(label => label.Text).ToList();
        // Keeps the order of this array, so expected names must be given in the same order. Names
        // outside it are ignored. A name counts if an object bears it or a label shows it.
        Assert.Equal(expected, new[] { Spinner, TryAgain, EmptyText, "Ann", "Bob", "Eve" }.Where(name => host.Find(name) != null || words.Contains(name)));
    }

    sealed class Question : IPending<string[]>
    {
        public bool IsDone { get; set; }
        public string[]? Result { get; set; }
    }

    sealed class Line : KitRow, IView<string>
    {
        public Line()
            : base(600) { }

        /// <summary>
        /// The name makes the row findable for host.Find.
        /// </summary>
        public void Show(string data) => Name = data;
    }
}
