using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>
/// Explains the players' tournament and lets the player take part. It also opens when the player's first stars have arrived: then it welcomes the
/// player with a gift, and closes by itself.
/// </summary>
public class UIEventPreWarmPopup : UIPopupWindow
{
    const float ButtonWidth = 460,
        BarWidth = 420,
        WelcomeSeconds = 2;

    readonly WinnersStand stand = new();
    readonly Caption description = PopupPanel.Paragraph();
    readonly EndsIn time;
    readonly KitBar firstSymbolBar = new(BarWidth, BarColour.Gold);
    readonly KitButton go = new(ButtonColour.Green, "", ButtonWidth) { Name = "Go" };
    PopupPanel panel = null!;

    public UIEventPreWarmPopup() => time = new(() => Tournament.SecondsLeft);

    /// <summary>The beginning of all text keys. The rest of each key is the same for both tournaments.</summary>
    protected virtual string TextKeyPrefix => "event.Star";

    protected virtual Tournament Tournament => TournamentsController.Instance.Star;

    /// <summary>Whether the player wants to read the rules, even if they already take part.</summary>
    public bool AsksForRules { private get; set; }

    protected bool CanEnrol => Tournament is { IsRunning: true, IsEnrolled: false };

    bool SendsToMachine => Tournament.IsWaitingForFirst && !AsksForRules;

    public override void OpenWindow()
    {
        stand.Show(Tournament.Icon);
        ShowState();
        go.Interactable = true;
        base.OpenWindow();
    }

    /// <summary>Welcomes the player when their first symbols in the round have arrived.</summary>
    /// <param name="rewards">The gift. It is already in the save, as pending rewards.</param>
    public void ShowWelcome(List<PendingReward> rewards)
    {
        stand.Show(Tournament.Icon);
        SetTexts("Welcome", "");
        base.OpenWindow();
        firstSymbolBar.SetData(1, 1, needAnimation: true);
        var pack = Tournament.WelcomeGift!();
        InvokeHelper.Invoke(
            () =>
            {
                CloseWindow();
                UIMainController.Window<UIOpenGiftBoxPopup>().Open(rewards, SkeletalTitle.TitleType.Congratulaions, pack.box, textKey: pack.text);
            },
            WelcomeSeconds
        );
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        var tournament = Tournament;
        tournament.Changed += OnTournamentChanged;
        WhenDestroyed(() => tournament.Changed -= OnTournamentChanged);
    }

    protected internal override void Layout()
    {
        go.Clicked += Go;
        panel = new PopupPanel($"{TextKeyPrefix}Title") { Gap = 30, Children = [description, time, firstSymbolBar, go] };
        panel.PutBehind(stand, WinnersStand.BottomY);
        Show(panel);
    }

    /// <summary>Called when the player wants to take part.</summary>
    protected virtual void Enrol() => UIUserInputWindow.AskForNameBefore("Cup", _ => Run(TakePart()));

    /// <summary>Disables the button until the request is done.</summary>
    protected IEnumerator<Wait> WaitForResponse(IPending answer)
    {
        go.Interactable = false;
        yield return Wait.For(answer);
        go.Interactable = true;
    }

    // Updates the texts, because the round may end while the window is open.
    void OnTournamentChanged()
    {
        if (IsWindowVisible() && go.Active)
            ShowState();
    }

    void ShowState()
    {
        bool waits = SendsToMachine;
        string text =
            waits ? "EnrolledDone"
            : Tournament.IsRunning ? "EventDesc"
            : "EventNext";
        string button =
            CanEnrol ? "event.Attend"
            : waits ? "Button.Play"
            : "Button.OK";
        SetTexts(text, button);
    }

    void SetTexts(string text, string button)
    {
        bool isWelcome = button == "";
        // The welcome closes by itself and then gives the gift. If the player closed it earlier, the gift's window would open wherever they are by then.
        PreventWindowEscape(isWelcome);
        description.Key = SlotMachines.GetCountingTextKey($"{TextKeyPrefix}{text}");
        (firstSymbolBar.Active, go.Active, panel.CloseButton.Active) = (isWelcome, !isWelcome, !isWelcome);
        time.Active = !isWelcome && Tournament.IsRunning;
        go.Word.Key = button;
    }

    void Go()
    {
        if (CanEnrol)
        {
            Enrol();
            return;
        }
        bool plays = SendsToMachine;
        CloseWindow();
        if (plays)
            UIGameWindow.Instance!.OnSlotMachineButtonClick();
    }

    // Lets the player take part. Then the window opens again and tells them where to begin.
    IEnumerator<Wait> TakePart()
    {
        var enrolling = Tournament.Enrol();
        yield return Wait.For(Run(WaitForResponse(enrolling)));
        if (!IsWindowVisible())
            yield break;
        if (enrolling.Result != null)
            OpenWindow();
        else
            UILostConnectionPopup.OfferRetry(this, TakePart);
    }
}
