using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Network;

/// <summary>The guest book (the game's own accounts), where players sign in, and invitations for friends.</summary>
public sealed class SocialNetworkFeature : Feature
{
    public override WindowTemplate[] Windows =>
        [WindowTemplate.Of<UIGuestBookPopup>("FacebookSignIn"), WindowTemplate.Of<UIInviteFriendsWithCodePopup>("InviteFriendsWithCodePopup")];

    public override Action[] Managers => [() => GameServer.Instance.LoggedIn += () => InvokeHelper.Instance.Run(UIGuestBookPopup.GiveLatePresent())];

    public override TooltipData[] Tooltips => [new GuestBookTooltip()];
}
