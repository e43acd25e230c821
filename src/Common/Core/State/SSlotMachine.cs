using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.State;

/// <summary>What was played and won at the machine, which counts it in place.</summary>
public struct SSlotMachine
{
    /// <inheritdoc cref="SavedRecord"/>
    [JsonExtensionData] public UnknownFields? unknown;

    public int machineId;
    public string machineRegVer;
    public string machineVer;
    public int lastSessionTime;
    public int sessionTimeDelta;
    public string lastSaveTime;
    public long session;
    public int machWakeupCount;
    public int playCount;
    public int lackCarrotsCount;
    public float volatility;
    public float currentP;
    public int carrotsBet;
    public int coinsSpin;
    public int spin;
    public int win;
    public int manualSpin;
    public int heartx3;
    public int energyx3;
    public int raidx3;
    public int attackx3;
    public int defensex3;
    public int sschainWin;
    public int sschainLost;
    public float betSize;
    public int betSizeLevel;
    public int carrotsLevel;
    public int carrotsGift;
    public int carrotsiAA;
    public int carrotsiAP;

    /// <summary>Coins won for each carrot, in whole coins.</summary>
    public readonly float rtp => coinsSpin > 0 && carrotsBet > 0 ? coinsSpin / carrotsBet : 0;

    public readonly int carrotsTotal => carrotsLevel + carrotsGift + carrotsiAA + carrotsiAP;

    /// <summary>Notes the time of a save or a load, and fills in what a new record lacks.</summary>
    public void Stamp()
    {
        int now = DateTimeUtils.GetCurrentTime();
        if (string.IsNullOrEmpty(machineRegVer)) machineRegVer = "1";
        (machineId, machineVer) = (1, "1");
        if (string.IsNullOrEmpty(lastSaveTime)) lastSaveTime = now.ToString();
        sessionTimeDelta = lastSessionTime == 0 ? 0 : now - lastSessionTime;
        lastSessionTime = now;
    }
}
