using Hopreel.Common.Gifts;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Mail;

/// <summary>A message in the inbox: a life, a request for one, gifts, or a letter.</summary>
/// <param name="Index">The number of the message on the game server, or of the gift in the save. Letters in the save have no number: it is always 0.</param>
public sealed record RequestInfo(RequestInfo.RequestType Type, int Index)
{
    /// <summary>
    /// Saves and the game server use these numbers, so they must not change. 'Letter' stands for a letter from somebody at the fair that is in the save.
    /// </summary>
    public enum RequestType
    {
        FriendListAskMeForHelp = 0,
        FriendListSendToMe = 1,
        ClanRequest = 2,
        ClanSendToMe = 3,
        SysReward = 4,
        InviteGift = 5,
        Letter = 6,
        Friendship = 7,
    }

    /// <summary>The player who has sent the message. Null if it does not come from a player.</summary>
    public FriendInfoS? Sender { get; init; }

    /// <summary>Name of the gift pack.</summary>
    public string Pack { get; init; } = "";

    /// <summary>Number of equal packs in this entry.</summary>
    public int Count { get; init; } = 1;

    /// <summary>The letter that the player can read. Null if the message contains none.</summary>
    public MailInfo? Letter { get; init; }

    /// <summary>Whether the message is in the save, not on the game server.</summary>
    public bool IsInSave { get; init; }

    public bool HasNoLetter => Letter == null;

    /// <summary>Whether the player can take the message together with others. Friendships are accepted one by one.</summary>
    public bool CanTakeWithOthers => HasNoLetter && Type != RequestType.Friendship;

    /// <summary>Whether the sender wants something from the player. Such a message brings nothing.</summary>
    public bool IsRequest => Type is RequestType.FriendListAskMeForHelp or RequestType.Friendship;

    /// <summary>Whether the message contains gifts. Requests never do, and some letters do not.</summary>
    public bool BringsGifts => !IsRequest && Letter is not { gifts.Count: 0 };

    public bool BringsLife => BringsGifts && GiftPack.Find(Pack)?.gifts.Exists(gift => gift.Goods == Goods.Hearts) == true;
}
