namespace Hopreel.Game.Net;

/// <summary>The player has two different games, here and on the server: he chooses the one to go on with.</summary>
public sealed class UISavesResolver : UIPopupWindow
{
    readonly SaveCard here, there;
    readonly Caption text = PopupPanel.Paragraph();
    Action<ResolveResult>? answer;

    public UISavesResolver()
    {
        here = new SaveCard("icons/tent", "SavesResolver.Here", chosen => Confirm(chosen, there!, ResolveResult.KeepLocalSaves));
        there = new SaveCard("icons/cloud-save", "SavesResolver.There", chosen => Confirm(chosen, here, ResolveResult.GetServerSaves));
    }

    /// <summary>Asks now, or when the player has time, and does not let him go without an answer.</summary>
    /// <param name="textKey">Why he is asked.</param>
    public static void Ask(SaveUserData copy, string textKey, bool now, Action<ResolveResult> answer)
    {
        var window = UIMainController.Window<UISavesResolver>();
        window.text.Key = textKey;
        window.there.Show(copy);
        window.answer = answer;
        if (now) window.OpenWindow();
        else UIMainController.Instance.OpenInQueue(window, AskNow);
    }

    /// <summary>Does not wait any longer until the player has time.</summary>
    public static void AskNow()
    {
        var window = UIMainController.Window<UISavesResolver>();
        if (window.answer != null && !window.IsWindowVisible()) window.OpenWindow();
    }

    /// <summary>Nobody is asked any more, neither now nor later.</summary>
    public static void Withdraw()
    {
        var window = UIMainController.Window<UISavesResolver>();
        window.answer = null;
        if (window.IsWindowVisible()) window.CloseWindow();
    }

    public override void OpenWindow()
    {
        here.Show(StorageController.Instance!.data);
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        var panel = new PopupPanel("SavesResolver.Title")
        {
            Gap = 28,
            Children =
            [
                new GreetingRabbit(),
                text,
                new Row(28) { Children = [here, there] },
            ],
        };
        panel.CloseButton.Active = false;
        PreventWindowEscape(true);
        Show(panel);
    }

    void Confirm(SaveCard chosen, SaveCard other, ResolveResult result)
    {
        // Something may have come while he thought about it.
        here.Show(StorageController.Instance!.data);
        string textKey = SavesConflictResolver.HasPaidMore(other.Save, chosen.Save) ? "SavesResolver.QuestionPaid" : "SavesResolver.Question";
        var question = new AlertPopupParameters
        {
            TitleText = Language.Get("SavesResolver.Sure"),
            DescriptionText = Language.Get(textKey, chosen.Progress.HighestLevel, Language.Number(chosen.Coins)),
            TemplateType = 1,
        };
        UIAlertWindowPopup.Ask(question, said =>
        {
            if (said.CallbackType != PopupCallbackType.Accepted) return;
            AnalyticsController.Track(new Unsync(result == ResolveResult.KeepLocalSaves,
                here.Progress.HighestLevel, here.Coins, there.Progress.HighestLevel, there.Coins));
            CloseWindow();
            Events.RaiseOnce(ref answer, result);
        });
    }
}
