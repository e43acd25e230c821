using Hopreel.Game.Ui.Tooltips;

namespace Hopreel.Game.Social.Mail;

/// <summary>A letter opens by itself when the player looks at the map and nothing else speaks to him; one on each visit to it.</summary>
sealed class LetterTooltip : TooltipData
{
    public LetterTooltip() : base("Letter", _ => MailManager.Instance!.mails.Count > 0) => (Importance, Times, DaysApart) = (Ui.Hud.Importance.High, int.MaxValue, 0);

    protected override bool CanShow => true;

    protected override void OnShow() => MailManager.Instance!.OpenNext();
}
