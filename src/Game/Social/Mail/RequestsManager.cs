using SRequest = Hopreel.Game.Social.Mail.RequestData.SRequest;

namespace Hopreel.Game.Social.Mail;

/// <summary>The inbox of gifts and lives that the player has received but not taken yet.</summary>
public sealed class RequestsManager : SceneSingleton<RequestsManager>
{
    const string LivesPack = "CommonReward";

    /// <summary>A life or gift sent to the player.</summary>
    const int SentToMe = 1;

    /// <summary>The inbox as the save holds it.</summary>
    public List<SRequest> requestsToSave => StorageController.Part<RequestData>().requests;

    protected override void Init() => GameController.Instance!.HeartLeftOver += AddLife;

    void AddLife(int number) => requestsToSave.Add(new SRequest
    {
        FacebookID = "0",
        FristName = "ingameGift",
        PictureUrl = "ingameGiftImage",
        requestType = SentToMe,
        index = unchecked((int)(DateTimeUtils.GetCurrentTimeInMs() + number)),
        pack = LivesPack,
        UserTag = "0",
        GameName = "Anonymous",
    });
}
