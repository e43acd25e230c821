using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// A ring around the tab of the season pass. The ring shows the progress of the current step, and is green while gifts can be taken. When the player
/// returns to the map, the symbols that they have collected at the slot machine fly into the ring.
/// </summary>
public sealed class IconVintoPassView : SceneObject, IFilling
{
    const float TokenSide = 62,
        FillSeconds = .6f;

    readonly Image gold = Ring("gold"),
        green = Ring("green");
    readonly KitIcon token = new(VintoPassController.TokenIcon, TokenSide)
    {
        Anchor = Anchor.TopLeft,
        X = 18,
        Y = -22,
    };

    public IconVintoPassView()
    {
        Anchor = Anchor.Fill;
        Add(new Image("pass/ring") { Anchor = Anchor.Fill }, gold, green, token);
    }

    public bool IsFilling { get; private set; }

    static VintoPassController Pass => VintoPassController.Instance;

    static bool CanShowProgress => Pass is { IsOpen: true, IsNew: false, PendingTokens: > 0 } && UIGameWindow.IsQuiet;

    protected override void OnCreate()
    {
        // The tab's own picture and badge must be in front of the ring.
        MoveToBack();
        var pass = Pass;
        pass.Changed += Show;
        WhenDestroyed(() => pass.Changed -= Show);
    }

    protected override void OnEnable()
    {
        Show();
        Run(ShowProgress());
    }

    // Stops the animation when the tabs are hidden, for example by an open gift box. Tokens that have not arrived fly again when the tabs are back.
    protected override void OnDisable()
    {
        IsFilling = false;
        gold.KillTweens();
    }

    // Hides the ring while the tab is locked, because a locked tab shows only its padlock.
    protected override void OnUpdate() => Opacity = Pass.IsOpen ? 1 : 0;

    static Image Ring(string colour) => new($"pass/ring-{colour}") { Anchor = Anchor.Fill, Fill = Fill.Clockwise };

    void Show()
    {
        if (IsFilling)
            return;
        green.Active = Pass.UnclaimedCount > 0;
        gold.FillAmount = Pass.Progress.IsBankFull ? 1 : Pass.Progress.Collected / (float)Pass.Goal;
    }

    IEnumerator<Wait> ShowProgress()
    {
        while (true)
        {
            yield return Wait.Until(() => CanShowProgress);
            IsFilling = true;
            var flight = UIAnimationAssistant.main.DailyQuestCollectedChipFlyRoutine(token, Pass.PendingTokens, Pass.IsDoubled);
            yield return Wait.For(Run(flight));
            var before = Pass.Progress;
            Pass.Advance();
            yield return Wait.For(Run(FillFrom(before)));
            IsFilling = false;
            Show();
        }
    }

    IEnumerator<Wait> FillFrom(PassProgress before)
    {
        bool isFull = Pass.Progress.CompletedSteps > before.CompletedSteps || Pass.Progress.CoinsInBank > before.CoinsInBank;
        AudioManager.PlayUISound("progressadd");
        gold.FillTo(isFull ? 1 : Pass.Progress.Collected / (float)Pass.Goal, FillSeconds);
        yield return Wait.Seconds(FillSeconds);
        if (!isFull)
            yield break;
        Flight.Burst(this, WorldPosition, 1);
        AudioManager.PlayUISound("getsinglereward");
    }
}
