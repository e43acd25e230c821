using Hopreel.Game.Social.Network;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>How friends find the player's clan, while he is alone there. A tap on the ticket copies its code, the button a whole invitation.</summary>
public sealed class ClanInvitation : Column
{
    readonly Caption text = PopupPanel.Paragraph();
    readonly Ticket ticket = new("clan.invite.ticket");

    public ClanInvitation() : base(gap: 40) => Add(
        text, new Button { Name = "ClanTicket", Size = ticket.Size, Children = [ticket], WhenClicked = () => Links.CopyCode(ticket.Code) },
        new KitButton(ButtonColour.Orange, "invite.copy", 480) { WhenClicked = Copy });

    /// <summary>Friends can come to the same server, and the clan takes them.</summary>
    public static bool IsOfUse => ResourceManager.GetGeneralSettings().IsServerShared && Clan is { member: 1, status: (int)ClanStatus.Open };

    static ClanInfoS? Clan => OwnProfile.Instance!.Clan;

    static int FromLevel => Math.Max(ResourceManager.GetGameSettings().ClanOpenMatch3Level + 1, Clan?.requiredlevel ?? 0);

    protected override void OnEnable()
    {
        base.OnEnable();
        ticket.Code = Clan?.clantag ?? "";
        text.Say(() => Language.Get("clan.invite", FromLevel));
    }

    static void Copy()
    {
        Links.CopyForFriends(Language.Get("clan.invite.words", KitName.Plain(Clan!.name), FromLevel, $"#{Clan.clantag}"), hasCode: true);
        UIInformationWindowPopup.Tell("invite.copied");
    }
}
