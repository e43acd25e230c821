using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>
/// Shows the player's rank on the icon of a tournament. When the player returns to the map, the symbols that they have collected at the slot machine fly
/// into the icon.
/// </summary>
sealed class IconTournamentView : SceneObject, IFilling
{
    const float TokenSide = 58,
        SignWidth = 84,
        SignHeight = 50,
        CountSeconds = .6f;

    readonly Tournament tournament;
    readonly KitIcon token;
    readonly Image sign = new("kit/banner-small")
    {
        Anchor = Anchor.TopLeft,
        Position = new(14, -10),
        Width = SignWidth,
        Height = SignHeight,
    };
    readonly Label rank = new("", Styles.SmallButton with { Size = 30 })
    {
        Anchor = Anchor.Fill,
        Width = -20,
        Height = -8,
    };
    int shownRank = -1;

    public IconTournamentView(Tournament tournament)
    {
        this.tournament = tournament;
        Anchor = Anchor.Fill;
        token = new(tournament.Icon, TokenSide)
        {
            Anchor = Anchor.BottomLeft,
            X = 8,
            Y = 34,
        };
        sign.Add(rank);
        Add(token, sign);
    }

    public bool IsFilling { get; private set; }

    protected override void OnEnable()
    {
        Show(tournament.Rank);
        Run(ShowProgress());
    }

    protected override void OnDisable() => IsFilling = false;

    protected override void OnUpdate()
    {
        ShowResult();
        if (shownRank != tournament.Rank && !IsFilling)
            AnimateRank();
    }

    // While a result waits for the player, the icon says that the round is over. It is red if there is a prize.
    void ShowResult()
    {
        var icon = GetInParents<MapIcon>()!;
        icon.IsRed = tournament.Prize != null;
        string key = tournament.HasResult ? "Countdown.finished" : icon.Name;
        if (icon.Tag.Words.Key != key)
            icon.Tag.Words.Key = key;
    }

    void Show(int to)
    {
        shownRank = to;
        sign.Active = to >= 0;
        rank.Text = $"{to + 1}";
    }

    // If the player has climbed, counts through the ranks in between, so that they see how many others they have passed.
    void AnimateRank()
    {
        int from = shownRank,
            to = tournament.Rank;
        shownRank = to;
        if (from <= to || to < 0)
        {
            Show(to);
            return;
        }
        Tweens.Value(from, to, CountSeconds, at => rank.Text = $"{(int)MathF.Round(at) + 1}", this).OnComplete(() => Show(tournament.Rank));
        sign.ScaleFrom(1.5f, CountSeconds).Ease(Ease.OutBack);
        AudioManager.PlayUISound("progressadd");
    }

    IEnumerator<Wait> ShowProgress()
    {
        var counter = tournament.Counter;
        while (true)
        {
            yield return Wait.Until(() => counter.PendingCount > 0 && tournament.IsEnrolled && UIGameWindow.IsQuiet);
            IsFilling = true;
            var flight = UIAnimationAssistant.main.DailyQuestCollectedChipFlyRoutine(token, counter.PendingCount, counter.IsDoubled);
            yield return Wait.For(Run(flight));
            // Waits for the map before the window that welcomes the player, because they may have gone to the slot machine meanwhile.
            if (tournament.IsWaitingForFirst)
                yield return Wait.Until(() => UIGameWindow.IsMapVisible);
            var rewards = tournament.Collect();
            IsFilling = false;
            if (tournament.IsRunning && rewards.Count > 0)
                UIMainController.Window<UIEventPreWarmPopup>().ShowWelcome(rewards);
            // If the tournament has ended in the meantime, the player gets the gift without the window that welcomes them.
            else
                foreach (var reward in rewards)
                    UIAnimationAssistant.main.Fly(reward);
        }
    }
}
