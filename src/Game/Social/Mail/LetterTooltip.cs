using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Tooltips;

namespace Hopreel.Game.Social.Mail;

/// <summary>
/// A letter opens by itself when the player looks at the map and nothing else speaks to him: one on each visit, after all that is told only
/// once. The postman flies in first; whoever has begun something by then finds it in the inbox.
/// </summary>
sealed class LetterTooltip : TooltipData
{
    const float Flight = 1.2f;

    public LetterTooltip() : base("Letter", _ => MailManager.Instance!.mails.Count > 0) => (Importance, Times, DaysApart) = (Importance.Low, int.MaxValue, 0);

    protected override bool CanShow => UIGameWindow.MayTell;

    protected override void OnShow()
    {
        var hud = UIGameWindow.Instance!;
        AudioManager.PlayUISound("chirp");
        hud.TopContainerForFlyingTrans.Add(new Postman()).Deliver(hud.Hearts.Icon.WorldPosition, Flight, () =>
        {
            if (UIGameWindow.IsQuiet) MailManager.Instance!.OpenNext();
        });
    }
}
