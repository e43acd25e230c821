using Hopreel.Common.Gifts;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Mail;

/// <summary>Something that waits in the inbox: a life, a call for one, gifts, or a letter to read.</summary>
/// <param name="Index">By which it is known and taken: its number on the game server, or in the save.</param>
public sealed record RequestInfo(RequestInfo.RequestType Type, int Index)
{
    /// <summary>By the numbers that saves and the game server use. What waits here ready to read is a letter of somebody at the fair.</summary>
    public enum RequestType { FriendListAskMeForHelp = 0, FriendListSendToMe = 1, ClanRequest = 2, ClanSendToMe = 3, SysReward = 4, InviteGift = 5, Letter = 6, Friendship = 7 }

    /// <summary>Another player; none for what the fair gives.</summary>
    public FriendInfoS? Sender { get; init; }

    /// <summary>The pack that it holds.</summary>
    public string Pack { get; init; } = "";

    /// <summary>So many of the same lie here together.</summary>
    public int Count { get; init; } = 1;

    /// <summary>What there is to read, if anything.</summary>
    public MailInfo? Letter { get; init; }

    /// <summary>It lies in the save, not on the game server.</summary>
    public bool IsHere { get; init; }

    /// <summary>It needs no reading.</summary>
    public bool IsQuick => Letter == null;

    /// <summary>Friends are made one by one, anything else that is quick can be taken together.</summary>
    public bool IsForAll => IsQuick && Type != RequestType.Friendship;

    /// <summary>Somebody wants something of the player, and brings nothing.</summary>
    public bool Asks => Type is RequestType.FriendListAskMeForHelp or RequestType.Friendship;

    /// <summary>Some letters hold only words.</summary>
    public bool BringsGifts => !Asks && Letter is not { gifts.Count: 0 };

    public bool BringsLife => BringsGifts && GiftPack.Find(Pack)?.gifts.Exists(gift => gift.Goods == Goods.Hearts) == true;
}
