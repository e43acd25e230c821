namespace Hopreel.Game.Net;

/// <summary>
/// Asks the player which of two different games to continue with: the local one or the one on the server. These are two versions of their game or, while they
/// sign in, their own game and the one that is open on this computer.
/// </summary>
public sealed class UISavesResolver : UIPopupWindow
{
    readonly SaveCard localCard,
        serverCard;
    readonly Caption text = PopupPanel.Paragraph();

    readonly PopupPanel panel = new("SavesResolver.Title");

    /// <summary>
    /// Signs the player out, because somebody else may find the question: the player may have left without an answer. The question then waits until the player
    /// signs in again.
    /// </summary>
    readonly KitSmallButton signOut = new(ButtonColour.Blue, "", 600) { Name = "SignOut", WhenClicked = GameServer.AskToSignOut };

    /// <summary>Whether the player is signing in. The local game then stays on this computer if they choose the other one.</summary>
    bool isSigningIn;

    Action<ResolveResult>? answer;

    public UISavesResolver()
    {
        localCard = new SaveCard("icons/tent", "SavesResolver.Here", chosen => Confirm(chosen, serverCard!, ResolveResult.KeepLocalSaves));
        serverCard = new SaveCard("icons/cloud-save", "SavesResolver.There", chosen => Confirm(chosen, localCard, ResolveResult.GetServerSaves));
    }

    /// <summary>Whether a question is open or queued.</summary>
    public static bool IsAsking => UIMainController.Window<UISavesResolver>().answer != null;

    protected internal override bool IsCover => true;

    /// <summary>
    /// Asks at once if <paramref name="now"/> is true, otherwise as soon as the player is back on the map. Only players who are signing in can close the window
    /// without an answer.
    /// </summary>
    /// <param name="textKey">The text that tells the player why they are asked.</param>
    /// <param name="guest">The name of a player who is signing in.</param>
    public static void Ask(SaveUserData copy, string textKey, bool now, Action<ResolveResult> answer, string guest = "")
    {
        var window = UIMainController.Window<UISavesResolver>();
        string name = GameServer.SignedInUser?.Name ?? "";
        window.text.Key = textKey;
        window.signOut.Active = name != "";
        window.signOut.Word.SetText(() => Language.Get("SavesResolver.SignOut", name));
        window.serverCard.Show(copy, guest);
        (window.isSigningIn, window.answer) = (guest != "", answer);
        window.panel.CloseButton.Active = window.isSigningIn;
        window.PreventWindowEscape(!window.isSigningIn);
        if (now)
            window.OpenWindow();
        else
            UIMainController.Instance.OpenInQueue(window, AskNow);
    }

    /// <summary>Asks at once if the question is still queued.</summary>
    public static void AskNow()
    {
        var window = UIMainController.Window<UISavesResolver>();
        if (window.answer != null && !window.IsWindowVisible())
            window.OpenWindow();
    }

    /// <summary>Cancels the question, whether it is open or queued.</summary>
    public static void Withdraw()
    {
        var window = UIMainController.Window<UISavesResolver>();
        window.answer = null;
        if (window.IsWindowVisible())
            window.CloseWindow();
    }

    // Keeps the local game's card up to date, because the player may receive something while the window is open, such as a late purchase.
    protected override void OnEnable()
    {
        ShowLocalGame();
        StorageController.Instance.Saved += ShowLocalGame;
    }

    protected override void OnDisable() => StorageController.Instance?.Saved -= ShowLocalGame;

    protected internal override void Layout()
    {
        panel.Gap = 28;
        panel.Add(new GreetingRabbit(), text, new Row(28) { Children = [localCard, serverCard] }, signOut);
        Show(panel);
    }

    void ShowLocalGame() => localCard.Show(StorageController.Instance.data);

    void Confirm(SaveCard chosen, SaveCard other, ResolveResult result)
    {
        bool isOtherKept = isSigningIn && result == ResolveResult.GetServerSaves;
        string textKey =
            isOtherKept ? "SavesResolver.QuestionOther"
            : SavesConflictResolver.HasExtraPurchases(other.Save, chosen.Save) ? "SavesResolver.QuestionPaid"
            : "SavesResolver.Question";
        var question = new AlertPopupParameters
        {
            TitleText = Language.Get("SavesResolver.Sure"),
            DescriptionText = Language.Get(textKey, chosen.Progress.HighestLevel, Language.FormatNumber(chosen.Coins)),
            TemplateType = isOtherKept ? 0 : 1,
        };
        UIAlertWindowPopup.Ask(question, said =>
        {
            if (said.CallbackType != PopupCallbackType.Accepted)
                return;
            AnalyticsController.Track(
                new Unsync(
                    result == ResolveResult.KeepLocalSaves,
                    localCard.Progress.HighestLevel,
                    localCard.Coins,
                    serverCard.Progress.HighestLevel,
                    serverCard.Coins
                )
            );
            CloseWindow();
            Events.RaiseOnce(ref answer, result);
        });
    }
}
