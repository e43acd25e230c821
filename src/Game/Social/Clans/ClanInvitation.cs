using Hopreel.Game.Social.Network;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>
/// Helps the player's friends find their clan as long as the player is alone in it. A tap on the ticket copies the clan's code. The button copies a whole
/// invitation.
/// </summary>
public sealed class ClanInvitation : Column
{
    readonly Caption text = PopupPanel.Paragraph();
    readonly Ticket ticket = new("clan.invite.ticket");

    public ClanInvitation()
        : base(gap: 10) =>
        Add(
            text,
            new Button
            {
                Name = "ClanTicket",
                Size = ticket.Size,
                Children = [ticket],
                WhenClicked = () => Links.CopyCode(ticket.Code),
            },
            new KitButton(ButtonColour.Orange, "invite.copy", 480) { WhenClicked = Copy }
        );

    /// <summary>Whether friends can use the same server, and the player's clan has no other members and is open.</summary>
    public static bool IsNeeded => ResourceManager.GetGeneralSettings().IsServerShared && Clan is { member: 1, status: (int)ClanStatus.Open };

    static ClanInfoS? Clan => OwnProfile.Instance.Clan;

    static int MinLevel => Math.Max(ResourceManager.GetGameSettings().ClanOpenMatch3Level + 1, Clan?.requiredlevel ?? 0);

    protected override void OnEnable()
    {
        base.OnEnable();
        ticket.Code = Clan?.clantag ?? "";
        text.SetText(() => Language.Get("clan.invite", MinLevel));
    }

    static void Copy()
    {
        Links.CopyForFriends(Language.Get("clan.invite.words", KitName.Sanitize(Clan!.name), MinLevel, $"#{Clan.clantag}"), hasCode: true);
        UIInformationWindowPopup.Tell("invite.copied");
    }
}
