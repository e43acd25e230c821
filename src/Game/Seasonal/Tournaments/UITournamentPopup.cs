using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>
/// Base of the two windows with a tournament's standings. The player's row climbs from the place that they saw last to the current one. After the
/// round, the player takes the prize here.
/// </summary>
public abstract class UITournamentPopup : UIPopupWindow
{
    protected const float ListHeight = 860;

    const float ButtonWidth = 330,
        PictureSide = 118,
        WordsWidth = 260;

    readonly SceneObject picture = new("Picture") { Width = PictureSide, Height = PictureSide };
    readonly Caption time = new() { Width = WordsWidth };
    readonly Caption outcome = new("", Styles.Body with { Size = 36 })
    {
        Name = "Outcome",
        Width = WordsWidth,
        Height = PictureSide,
        Wrap = true,
    };
    readonly KitButton play = new(ButtonColour.Orange, "Button.Play", ButtonWidth),
        take = new(ButtonColour.Green, "", ButtonWidth) { Name = "Take" };

    /// <summary>The place of the player, or of their clan, in the list. The first is 0; −1 if there is none, or if it is not known yet.</summary>
    int place = -1;

    /// <summary>Whether the round had ended when the lists were requested.</summary>
    bool showsResult;

    Action? requestLists;

    protected abstract Tournament Tournament { get; }

    /// <summary>The winners' stand above the window.</summary>
    protected WinnersStand Stand { get; } = new();

    public override void OpenWindow()
    {
        place = -1;
        showsResult = Tournament.HasResult;
        Stand.Clear();
        ShowBottomRow();
        // Enables the button, because it is still disabled if the player closed the window before the server answered the last claim.
        take.Interactable = true;
        base.OpenWindow();
    }

    // A result without a prize is over when the player has seen it. Until then, the map shows it instead of the other tournament. If the rank is −1, the
    // player has just taken another result, and has not seen this one yet.
    public override void CloseWindow()
    {
        if (showsResult && take.Interactable && Tournament is { HasResult: true, Rank: >= 0, Prize: null })
            Tournament.Claim();
        // Updates the rank on the map, because others may have passed the player since they last collected something.
        Tournament.RefreshState();
        base.CloseWindow();
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var tournament = Tournament;
        tournament.Changed += OnTournamentChanged;
        WhenDestroyed(() => tournament.Changed -= OnTournamentChanged);
        time.AddComponent(new Countdown(() => Tournament.SecondsLeft));
        play.Clicked += () =>
        {
            CloseWindow();
            UIGameWindow.Instance!.OnSlotMachineButtonClick();
        };
        take.Clicked += () => Run(Take());
    }

    /// <param name="content">What the window shows between its title and the bottom row.</param>
    protected PopupPanel Show(string titleKey, SceneObject content)
    {
        var foot = new Row(20) { Children = [picture, time, outcome, play, take] };
        var panel = new PopupPanel(titleKey)
        {
            Gap = 18,
            Padding = new(80, 78, 80, 62),
            Children = [content, foot],
        };
        panel.PutBehind(Stand, WinnersStand.BottomY);
        panel.Frame.Add(
            new KitIconButton(ButtonColour.Blue, "icons/help")
            {
                Anchor = Anchor.TopLeft,
                Position = new(26, -26),
                WhenClicked = () => Tournament.OpenIntroduction(asksForRules: true),
            }
        );
        Show(panel);
        return panel;
    }

    protected RequestedList<TRow, Ranked<TParticipant>> Standings<TRow, TParticipant, TAnswer>(
        Func<GameServerRequest<TAnswer>> sendRequest,
        Func<TAnswer, List<TParticipant>> all,
        Predicate<TParticipant> isOwn,
        Action<WinnersStand, IEnumerable<TParticipant>> showWinners
    )
        where TRow : SceneObject, IView<Ranked<TParticipant>>, new()
        where TAnswer : class
    {
        var list = new RequestedList<TRow, Ranked<TParticipant>>(PopupPanel.ContentWidth, ListHeight)
        {
            KeepsUpdating = true,
            EmptyMessage = ("", "icons/tournament"),
        };
        list.Rows.StartsAt = _ => place;
        requestLists += list.Request;
        list.Request(sendRequest, ShowStandings);
        return list;

        Ranked<TParticipant>[] ShowStandings(TAnswer answer)
        {
            var standings = all(answer);
            // The player no longer takes part: their clan has removed them, or they have already taken the prize. The window closes once the server confirms it.
            if (standings.Count == 0)
                Tournament.RefreshState();
            Ranked<TParticipant>[] ranking =
            [
                .. standings.Select((participant, place) => new Ranked<TParticipant>(place, participant, Tournament.PrizeOf(place), Tournament.Icon)),
            ];
            showWinners(Stand, standings);
            bool isFirstLook = place < 0;
            // During the round, the place is that of the player's row in the list, if there is one. After the round, it is the rank from the server, because
            // the player may be in another clan by now.
            place = !showsResult && standings.FindIndex(isOwn) is >= 0 and var own ? own : Math.Min(Tournament.Rank, ranking.Length - 1);
            // If the player falls to a lower place while the window is open, that place counts as seen. A better place does not, so that the player sees
            // their row climb when the window opens the next time.
            if (!isFirstLook)
                Tournament.SeenRank = Math.Max(Tournament.SeenRank, place);
            else if (place >= 0)
                Run(Climb(list, ranking, place, whenFirst: () => Add(new VictoryCelebration(stand => showWinners(stand, standings)))));
            return ranking;
        }
    }

    // Lets the player's row climb to its current place. Then calls <c>whenFirst</c> if the round has ended and this is the first place.
    IEnumerator<Wait> Climb<TRow, TParticipant>(RequestedList<TRow, Ranked<TParticipant>> list, Ranked<TParticipant>[] ranking, int to, Action whenFirst)
        where TRow : SceneObject, IView<Ranked<TParticipant>>, new()
    {
        int last = ranking.Length - 1,
            from = Tournament.SeenRank < 0 ? last : Math.Min(Tournament.SeenRank, last);
        Tournament.SeenRank = to;
        // Waits until the list contains the ranking, but begins before the list is drawn.
        yield return Wait.EndOfFrame;
        if (to < from)
            yield return Wait.For(list.Add(new RankClimb<TRow, TParticipant>(list.Rows, ranking, from, to)).Play());
        if (showsResult && to == 0)
            whenFirst();
    }

    // If the round ends while the window is open, the lists are requested again, because others may have passed the player.
    void OnTournamentChanged()
    {
        // While the player takes the prize, the bottom row keeps the result, because the window closes as soon as the prize has come.
        if (!IsWindowVisible() || !take.Interactable)
            return;
        if (!Tournament.IsEnrolled)
        {
            CloseWindow();
            return;
        }
        ShowBottomRow();
        if (showsResult || !Tournament.HasResult)
            return;
        (showsResult, place) = (true, -1);
        requestLists.Raise();
    }

    // During the round, the bottom row shows the time left and a button that leads to the machine. After the round, it shows the result.
    void ShowBottomRow()
    {
        bool isOver = Tournament.HasResult;
        int rank = Tournament.Rank;
        var prize = Tournament.Prize;
        time.Active = play.Active = !isOver;
        outcome.Active = take.Active = isOver && rank >= 0;
        take.Word.Key = prize != null ? "event.Take" : "event.GoOn";
        outcome.SetText(() => Language.Get(prize != null ? "event.Won" : "event.NotWon", rank + 1));
        picture.DestroyChildren();
        picture.Add<SceneObject>(prize != null ? new PackIcon(prize, PictureSide) : new KitIcon(isOver ? "icons/tournament" : "icons/clock", PictureSide));
    }

    // Takes the prize. The server gives the prize together with its answer to the claim.
    IEnumerator<Wait> Take()
    {
        take.Interactable = false;
        var claiming = Tournament.Claim();
        yield return Wait.For(claiming);
        take.Interactable = true;
        if (claiming.Result == null)
        {
            ShowBottomRow();
            UILostConnectionPopup.OfferRetry(this, Take);
            yield break;
        }
        CloseWindow();
        Grants.Instance.OpenBox("tournament", SkeletalTitle.TitleType.Congratulaions);
    }
}
