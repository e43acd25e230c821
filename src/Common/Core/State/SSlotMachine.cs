using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.State;

/// <summary>Statistics of what the player has bet and won at the slot machine. The machine changes the fields directly.</summary>
public struct SSlotMachine
{
    /// <summary>Fields that another build has stored and this build does not know, as in <see cref="SavedRecord"/>.</summary>
    [JsonExtensionData]
    public UnknownFields? unknown;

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

    /// <summary>How many lines of three stars the player has won. The name does not say so, but it must stay, because saves contain it.</summary>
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

    /// <summary>Return to player: coins won for each carrot bet, rounded down.</summary>
    public readonly float rtp => coinsSpin > 0 && carrotsBet > 0 ? coinsSpin / carrotsBet : 0;

    public readonly int carrotsTotal => carrotsLevel + carrotsGift + carrotsiAA + carrotsiAP;

    /// <summary>Records the time of a save or a load, and fills in the empty fields of a new record.</summary>
    public void UpdateTimes()
    {
        int now = DateTimeUtils.GetCurrentTime();
        if (string.IsNullOrEmpty(machineRegVer))
            machineRegVer = "1";
        (machineId, machineVer) = (1, "1");
        if (string.IsNullOrEmpty(lastSaveTime))
            lastSaveTime = now.ToString();
        sessionTimeDelta = lastSessionTime == 0 ? 0 : now - lastSessionTime;
        lastSessionTime = now;
    }
}
