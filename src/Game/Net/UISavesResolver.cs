namespace Hopreel.Game.Net;

/// <summary>
/// Asks the player which of two versions of their game to continue with: the local one or the one on the server.
/// </summary>
public sealed class UISavesResolver : UIPopupWindow
{
    readonly SaveCard localCard,
        serverCard;
    readonly Caption text = PopupPanel.Paragraph();

    /// <summary>
    /// Signs the player out, because somebody else may find the question: the player may have left without an answer. The question then waits until the player
    /// signs in again.
    /// </summary>
    readonly KitSmallButton signOut = new(ButtonColour.Blue, "", 600) { Name = "SignOut", WhenClicked = GameServer.AskToSignOut };

    Action<ResolveResult>? answer;

    public UISavesResolver()
    {
        localCard = new SaveCard("icons/tent", "SavesResolver.Here", chosen => Confirm(chosen, serverCard!, ResolveResult.KeepLocalSaves));
        serverCard = new SaveCard("icons/cloud-save", "SavesResolver.There", chosen => Confirm(chosen, localCard, ResolveResult.GetServerSaves));
    }

    protected internal override bool IsCover => true;

    /// <summary>
    /// Asks at once if <paramref name="now"/> is true, otherwise as soon as the player is back on the map. The player cannot close the window without an answer.
    /// </summary>
    /// <param name="textKey">The text that tells the player why they are asked.</param>
    public static void Ask(SaveUserData copy, string textKey, bool now, Action<ResolveResult> answer)
    {
        var window = UIMainController.Window<UISavesResolver>();
        string name = GameServer.SignedInUser?.Name ?? "";
        window.text.Key = textKey;
        window.signOut.Active = name != "";
        window.signOut.Word.SetText(() => Language.Get("SavesResolver.SignOut", name));
        window.serverCard.Show(copy);
        window.answer = answer;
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
        var panel = new PopupPanel("SavesResolver.Title") { Gap = 28 };
        panel.CloseButton.Active = false;
        PreventWindowEscape(true);
        panel.Add(new GreetingRabbit(), text, new Row(28) { Children = [localCard, serverCard] }, signOut);
        Show(panel);
    }

    void ShowLocalGame() => localCard.Show(StorageController.Instance.data);

    void Confirm(SaveCard chosen, SaveCard other, ResolveResult result)
    {
        string textKey = SavesConflictResolver.HasExtraPurchases(other.Save, chosen.Save) ? "SavesResolver.QuestionPaid" : "SavesResolver.Question";
        var question = new AlertPopupParameters
        {
            TitleText = Language.Get("SavesResolver.Sure"),
            DescriptionText = Language.Get(textKey, chosen.Progress.HighestLevel, Language.FormatNumber(chosen.Coins)),
            TemplateType = 1,
        };
        UIAlertWindowPopup.Ask(question, said =>
        {
            if (said.CallbackType != PopupCallbackType.Accepted)
                return;
            AnalyticsController.Track(new Unsync(localCard.Progress, chosen.Progress, chosen.Save.Part<IAPData>().IAPHistory.IsDepositor()));
            CloseWindow();
            Events.RaiseOnce(ref answer, result);
        });
    }
}
