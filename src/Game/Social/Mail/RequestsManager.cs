using Hopreel.Common.Gifts;
using SRequest = Hopreel.Game.Social.Mail.RequestData.SRequest;

namespace Hopreel.Game.Social.Mail;

/// <summary>Packs of gifts that the save keeps until the player takes them, such as lives that did not fit any more.</summary>
public sealed class RequestsManager : SceneSingleton<RequestsManager>
{
    /// <summary>A life that the player had no room for.</summary>
    public const string LifePack = "CommonReward";

    /// <summary>Something was added or taken.</summary>
    public event Action? OnAddRequest;

    /// <summary>As the save holds it.</summary>
    public List<SRequest> requestsToSave => StorageController.Part<RequestData>().requests;

    /// <summary>What can be shown of it; the same packs lie together. What only other content knows stays where it is.</summary>
    public IEnumerable<RequestInfo> requests =>
        from request in requestsToSave
        group request by request.pack into same
        where GiftPack.Find(same.Key) is { gifts.Count: > 0 }
        select new RequestInfo((RequestInfo.RequestType)same.First().requestType, same.First().index)
        {
            Pack = same.Key, Count = same.Sum(request => request.Count), IsHere = true,
        };

    /// <summary>How many of these can be taken now: a life needs room.</summary>
    public int CountFitting(RequestInfo info) => info.Pack == LifePack ? Math.Min(info.Count, GameController.Instance!.GetMissingHearts()) : info.Count;

    public void AddRequest(string pack)
    {
        // Lives may gather for months.
        int place = requestsToSave.FindIndex(request => request.pack == pack);
        if (place >= 0) SetCount(place, requestsToSave[place].Count + 1);
        else requestsToSave.Add(new SRequest
        {
            FacebookID = "0",
            FristName = "ingameGift",
            PictureUrl = "ingameGiftImage",
            requestType = (int)RequestInfo.RequestType.FriendListSendToMe,
            index = unchecked((int)DateTimeUtils.GetCurrentTimeInMs()),
            pack = pack,
            UserTag = "0",
            GameName = "Anonymous",
        });
        OnAddRequest.Raise();
    }

    /// <summary>Takes as many as fit. One save says that they are gone from here and owed to the player.</summary>
    public List<PendingReward> Take(RequestInfo info)
    {
        var rewards = new List<PendingReward>();
        for (int left = CountFitting(info), place; left > 0 && (place = requestsToSave.FindIndex(request => request.pack == info.Pack)) >= 0; left--)
        {
            if (requestsToSave[place].Count > 1) SetCount(place, requestsToSave[place].Count - 1);
            else requestsToSave.RemoveAt(place);
            rewards.AddRange(GiftPack.Of(info.Pack).Owe());
        }
        OnAddRequest.Raise();
        return rewards;
    }

    void SetCount(int place, int count) => requestsToSave[place] = requestsToSave[place] with { count = count };

    protected override void Init() => GameController.Instance!.HeartLeftOver += _ => AddRequest(LifePack);
}
