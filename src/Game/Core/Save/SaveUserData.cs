using Hopreel.Game.Analytics;
using Hopreel.Game.Legacy;
using Hopreel.Game.Rewards.Daily;
using Hopreel.Game.Rewards.Quests;
using Hopreel.Game.Seasonal.Pass;
using Hopreel.Game.Seasonal.TimedEvents;
using Hopreel.Game.Seasonal.Treasure;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Social.Mail;

namespace Hopreel.Game.Core.Save;

/// <summary>All that is kept of a player: the save file's content, and what the game server stores.</summary>
public sealed class SaveUserData
{
    public ProgressData progressData = new();
    public AdvertisementData adsData = new();
    public RequestData requestData = new();
    public UserData userData = new();
    public IAPData iapData = new();
    public AdjustData adjustData = new();
    public MailData mailData = new();
    public EventData eventData = new();
    public DailyBonusData dailyBonusData = new();
    public NPCData npcData = new();
    public DailyQuestData dailyQuestData = new();
    public VintoPassData vintoPassData = new();
    public EndlessTreasureData endlessTreasureData = new();
    public SlotsDataLT slotsDataLT = new();
    public SlotsDataCurrentSession slotsDataCur = new();

    /// <summary>The save of a new player.</summary>
    public static SaveUserData CreateInitial()
    {
        var save = new SaveUserData();
        save.adjustData.adjustStats.firstEntryTime = DateTimeUtils.GetCurrentTime();
        save.progressData.InitCurrency();
        save.userData.InitOrUpdateUserData();
        save.slotsDataLT.InitOrUpdateMachineData();
        save.slotsDataCur.InitOrUpdateMachineData();
        return save;
    }

    public void Update() => ForEachPart(static part => part.Update());

    public void Apply() => ForEachPart(static part => part.Apply());

    // A fault in one area must not cost the player the others.
    void ForEachPart(Action<BaseData> step)
    {
        foreach (var part in Parts)
        {
            try { step(part); }
            catch (Exception e) { App.Log.Error(part.GetType().Name, e); }
        }
    }

    // Progress first: the others may look at the level and the balances.
    BaseData[] Parts =>
    [
        progressData, slotsDataLT, slotsDataCur, requestData, userData, iapData, adsData, adjustData, mailData,
        eventData, dailyBonusData, npcData, dailyQuestData, vintoPassData, endlessTreasureData,
    ];

    public override string ToString() => FieldJson.Write(this);
}
