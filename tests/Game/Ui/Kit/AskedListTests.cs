/*
 * Checks how an AskedList asks its questions and what it shows while waiting, after a failure, for
 * an empty answer and for rows. Ask records each question in asked instead of fetching anything,
 * and the test completes the latest one by hand through Answer. AssertShown then compares
 * everything visible with the expected names.
 */
namespace Hopreel.Tests.Game.Ui.Kit;

public sealed class AskedListTests : IDisposable
{
    /// <summary>
    /// Looked up both as names of objects and as texts of labels, since the states can be
    /// recognised by either.
    /// </summary>
    const string Waits = "kit/spinner", TryAgain = "LostConnectionPopup.TryAgain", IsEmpty = "This tent opens soon!";

    readonly Host host = new();
    readonly List<Question> asked = [];
    readonly AskedList<Line, string> list = new(600, 900) { Empty = ("HUD.ComingSoon", "icons/mail-open") };

    public AskedListTests() => list.Ask(Ask, answer => answer);

    public void Dispose() => host.Dispose();

    [Fact]
    public void It_asks_whenever_it_comes_into_view_and_when_the_player_wants_to()
    {
        // Setting the question does not ask it yet. That happens when the list comes into view.
        Assert.Empty(asked);
        App.Root.Add(list);
        host.Step(1);
        AssertShown(Waits);

        // Null stands for a failed request and offers another try, while an empty array is a valid
        // answer without rows.
        Answer(null, TryAgain);
        host.Tap(TryAgain).Step(1);
        Assert.Equal(2, asked.Count);
        AssertShown(Waits);
        Answer([], IsEmpty);

        // Coming back into view asks anew, so the next answer goes to a new question.
        list.Active = false;
        list.Active = true;
        Answer(["Ann", "Bob"], "Ann", "Bob");
        list.Active = false;
        list.Active = true;
        // Nobody wants to see lamps for a tenth of a second.
        host.Step();
        AssertShown("Ann", "Bob");
        Answer(["Eve"], "Eve");
    }

    [Fact]
    public void An_answer_to_an_earlier_question_is_not_shown()
    {
        App.Root.Add(list);
        list.Ask(Ask, answer => answer);
        asked[0].Result = ["Ann"];
        host.Step(1);
        AssertShown(Waits);
        Answer(["Bob"], "Bob");
    }

    Question Ask()
    {
        asked.Add(new());
        return asked[^1];
    }

    /// <summary>
    /// Completes the latest question. One step must be enough for the list to show the result.
    /// </summary>
    void Answer(string[]? answer, params string[] shown)
    {
        (asked[^1].Result, asked[^1].IsDone) = (answer, true);
        host.Step();
        AssertShown(shown);
    }

    /// <summary>
    /// The filter keeps the order of the array, so expected names must follow it. Known names that
    /// are visible but not expected also fail the check.
    /// </summary>
    void AssertShown(params string[] expected)
    {
        var words = App.Root.GetAllBelow<Label>().Select(label => label.Text).ToList();
        Assert.Equal(expected, new[] { Waits, TryAgain, IsEmpty, "Ann", "Bob", "Eve" }.Where(name => host.Find(name) != null || words.Contains(name)));
    }

    sealed class Question : IPending<string[]>
    {
        public bool IsDone { get; set; }
        public string[]? Result { get; set; }
    }

    sealed class Line : KitRow, IView<string>
    {
        public Line() : base(600) { }

        /// <summary>
        /// Makes the row findable by its data, which AssertShown relies on.
        /// </summary>
        public void Show(string data) => Name = data;
    }
}
