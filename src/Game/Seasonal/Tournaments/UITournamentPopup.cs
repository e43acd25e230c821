using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>
/// How a tournament stands. The player climbs from where he saw himself last to where he is now; when the round is over, he takes what it
/// has brought.
/// </summary>
public abstract class UITournamentPopup : UIPopupWindow
{
    protected const float ListHeight = 860;

    const float ButtonWidth = 330, PictureSide = 118, WordsWidth = 260;

    readonly SceneObject picture = new("Picture") { Width = PictureSide, Height = PictureSide };
    readonly Caption time = new() { Width = WordsWidth };
    readonly Caption outcome = new("", Styles.Body with { Size = 36 }) { Name = "Outcome", Width = WordsWidth, Height = PictureSide, Wrap = true };
    readonly KitButton play = new(ButtonColour.Orange, "Button.Play", ButtonWidth), take = new(ButtonColour.Green, "", ButtonWidth) { Name = "Take" };

    /// <summary>Where the player, or his clan, stands in what is shown; −1 as long as that is not known.</summary>
    int place = -1;

    /// <summary>The lists were asked for when the round was over.</summary>
    bool showsResult;

    Action? askAgain;
    Triumph? triumph;

    protected abstract Tournament Tournament { get; }

    /// <summary>Its winners stand over the window.</summary>
    protected WinnersStand Stand { get; } = new();

    public override void OpenWindow()
    {
        place = -1;
        showsResult = Tournament.HasResult;
        Stand.Clear();
        triumph?.Destroy();
        ShowFoot();
        // He may have left before the answer came.
        take.Interactable = true;
        base.OpenWindow();
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var tournament = Tournament;
        tournament.Changed += Follow;
        WhenDestroyed(() => tournament.Changed -= Follow);
        time.AddComponent(new Countdown(() => Tournament.SecondsLeft));
        play.Clicked += () =>
        {
            CloseWindow();
            UIGameWindow.Instance!.OnSlotMachineButtonClick();
        };
        take.Clicked += () => Run(Take());
    }

    /// <param name="content">What is between the ribbon and the foot.</param>
    protected PopupPanel Show(string titleKey, SceneObject content)
    {
        var foot = new Row(20) { Children = [picture, time, outcome, play, take] };
        var panel = new PopupPanel(titleKey) { Gap = 18, Padding = new(80, 78, 80, 62), Children = [content, foot] };
        panel.StandBefore(Stand, WinnersStand.Foot);
        panel.Frame.Add(new KitIconButton(ButtonColour.Blue, "icons/help") { Anchor = Anchor.TopLeft, Position = new(26, -26), WhenClicked = () => Tournament.Explain() });
        Show(panel);
        return panel;
    }

    protected AskedList<TRow, Ranked<TWho>> Standings<TRow, TWho, TAnswer>(
        Func<GameServerRequest<TAnswer>> question, Func<TAnswer, List<TWho>> all, Predicate<TWho> isOwn, Action<WinnersStand, IEnumerable<TWho>> showWinners)
        where TRow : SceneObject, IView<Ranked<TWho>>, new()
        where TAnswer : class
    {
        var list = new AskedList<TRow, Ranked<TWho>>(PopupPanel.ContentWidth, ListHeight) { StaysFresh = true, Empty = ("Ranks.Empty", "icons/tournament") };
        list.Rows.StartsAt = _ => place;
        askAgain += Ask;
        Ask();
        return list;

        void Ask() => list.Ask(question, answer =>
        {
            var standings = all(answer);
            Ranked<TWho>[] ranking = [.. standings.Select((who, place) => new Ranked<TWho>(place, who, Tournament.PrizeOf(place), Tournament.Icon))];
            showWinners(Stand, standings);
            bool isFirstLook = place < 0;
            // His clan of then may no longer be his.
            place = !showsResult && standings.FindIndex(isOwn) is >= 0 and var own ? own : Math.Min(Tournament.Rank, ranking.Length - 1);
            // Who is passed while he looks falls. If he rises, he sees himself climb the next time.
            if (!isFirstLook) Tournament.SeenRank = Math.Max(Tournament.SeenRank, place);
            else if (place >= 0) Run(Climb(list, ranking, place, whenFirst: () => triumph = Add(new Triumph(stand => showWinners(stand, standings)))));
            return ranking;
        });
    }

    // Whoever ends there as the first is celebrated.
    IEnumerator<Wait> Climb<TRow, TWho>(AskedList<TRow, Ranked<TWho>> list, Ranked<TWho>[] ranking, int to, Action whenFirst)
        where TRow : SceneObject, IView<Ranked<TWho>>, new()
    {
        int last = ranking.Length - 1, from = Tournament.SeenRank < 0 ? last : Math.Min(Tournament.SeenRank, last);
        Tournament.SeenRank = to;
        yield return Wait.Frame;
        if (to < from) yield return Wait.For(list.Add(new RankClimb<TRow, TWho>(list.Rows, ranking, from, to)).Play());
        if (showsResult && to == 0) whenFirst();
    }

    // When the round ends before his eyes, others may have passed him since he looked.
    void Follow()
    {
        ShowFoot();
        if (!IsWindowVisible() || showsResult || !Tournament.HasResult) return;
        (showsResult, place) = (true, -1);
        askAgain.Raise();
    }

    // While the round runs, he sees how long, and can go and collect more.
    void ShowFoot()
    {
        bool isOver = Tournament.HasResult;
        int rank = Tournament.Rank;
        var prize = Tournament.Prize;
        time.Active = play.Active = !isOver;
        outcome.Active = take.Active = isOver && rank >= 0;
        take.Word.Key = prize != null ? "event.Take" : "event.GoOn";
        outcome.Say(() => Language.Get(prize != null ? "event.Won" : "event.NotWon", rank + 1));
        picture.DestroyChildren();
        picture.Add<SceneObject>(prize != null ? new PackIcon(prize, PictureSide) : new KitIcon(isOver ? "icons/tournament" : "icons/clock", PictureSide));
    }

    // What the round has brought comes with the answer.
    IEnumerator<Wait> Take()
    {
        take.Interactable = false;
        var claiming = Tournament.Claim();
        yield return Wait.For(claiming);
        take.Interactable = true;
        if (claiming.Result == null)
        {
            UILostConnectionPopup.OfferAgain(this, Take);
            yield break;
        }
        CloseWindow();
        Grants.Instance!.OpenBox("tournament");
    }
}
