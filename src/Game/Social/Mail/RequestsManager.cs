using Hopreel.Common.Gifts;
using SRequest = Hopreel.Game.Social.Mail.RequestData.SRequest;

namespace Hopreel.Game.Social.Mail;

/// <summary>Gift packs that stay in the save until the player takes them, such as lives for which there was no room.</summary>
public sealed class RequestsManager : SceneSingleton<RequestsManager>
{
    /// <summary>The pack with one life for which there was no room.</summary>
    public const string LifePack = "CommonReward";

    /// <summary>Raised when a pack was added or taken.</summary>
    public event Action? OnAddRequest;

    /// <summary>The packs, as they are in the save.</summary>
    public List<SRequest> requestsToSave => StorageController.Part<RequestData>().requests;

    /// <summary>The packs that can be shown, with equal ones in one entry. Packs that this build's content does not know stay in the save.</summary>
    public IEnumerable<RequestInfo> requests =>
        from request in requestsToSave
        group request by request.pack into same
        where GiftPack.Find(same.Key) is { gifts.Count: > 0 }
        select new RequestInfo((RequestInfo.RequestType)same.First().requestType, same.First().index)
        {
            Pack = same.Key,
            Count = same.Sum(request => request.Count),
            IsInSave = true,
        };

    /// <summary>How many of these packs the player can take now. Lives can be taken only up to the maximum number of hearts.</summary>
    public int CountTakeable(RequestInfo info) => info.Pack == LifePack ? Math.Min(info.Count, GameController.Instance.GetMissingHearts()) : info.Count;

    public void AddRequest(string pack)
    {
        // Equal packs share an entry with a count. Otherwise, the save would grow with each life for which the player has no room.
        int place = requestsToSave.FindIndex(request => request.pack == pack);
        if (place >= 0)
            SetCount(place, requestsToSave[place].Count + 1);
        else
            requestsToSave.Add(
                new SRequest
                {
                    FacebookID = "0",
                    FristName = "ingameGift",
                    PictureUrl = "ingameGiftImage",
                    requestType = (int)RequestInfo.RequestType.FriendListSendToMe,
                    index = unchecked((int)DateTimeUtils.GetCurrentTimeInMs()),
                    pack = pack,
                    UserTag = "0",
                    GameName = "Anonymous",
                }
            );
        OnAddRequest.Raise();
    }

    /// <summary>
    /// Takes as many packs as there is room for. The same save removes the packs and records that the player is owed their gifts, so a crash can neither lose
    /// nor double them.
    /// </summary>
    public List<PendingReward> Take(RequestInfo info)
    {
        var rewards = new List<PendingReward>();
        for (int left = CountTakeable(info), place; left > 0 && (place = requestsToSave.FindIndex(request => request.pack == info.Pack)) >= 0; left--)
        {
            if (requestsToSave[place].Count > 1)
                SetCount(place, requestsToSave[place].Count - 1);
            else
                requestsToSave.RemoveAt(place);
            rewards.AddRange(GiftPack.Of(info.Pack).RecordAsPending());
        }
        OnAddRequest.Raise();
        return rewards;
    }

    void SetCount(int place, int count) => requestsToSave[place] = requestsToSave[place] with { count = count };

    protected override void Init() => GameController.Instance.HeartLeftOver += _ => AddRequest(LifePack);
}
