using System.Text.Json.Serialization;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>How far the player is on the season pass, and what he has taken there.</summary>
public sealed class VintoPassData : BaseData
{
    /// <summary>Nobody collects more tokens in a month, and a damaged save shall not keep the game counting.</summary>
    const int MostTokens = 99_999;

    /// <summary>The season was announced to the player.</summary>
    public bool IsStartShown;

    /// <summary>When the season ends that he plays; 0 before his first. It names the season, too.</summary>
    public int CurrentVintoPassEndingTime;

    /// <summary>The end of the season whose golden ticket he has got last.</summary>
    public int PayedVintoPassEndingTime;

    /// <summary>Coins in the bank.</summary>
    public int CoinsCollected;

    /// <summary>The steps that were full, and the coins in the bank, as a season ended without its golden ticket.</summary>
    public int StepsMissed, CoinsMissed;

    /// <summary>The end of the season whose farewell the player has not seen yet, and the steps that he had filled there.</summary>
    public int FarewellTo, FarewellSteps;

    /// <summary>What the machine has counted for the pass and the player has not seen yet.</summary>
    public int collected;

    /// <summary>1 for each step whose gifts were taken.</summary>
    public List<int> freeclaim = [], payclaim = [];

    public CurrentPassConfigure PassToday;

    public override void Apply()
    {
        collected = Math.Clamp(collected, 0, MostTokens);
        CoinsCollected = Math.Max(CoinsCollected, 0);
        PassToday.currentRewardIndex = Math.Max(PassToday.currentRewardIndex, 0);
        PassToday.currentStepCollected = Math.Clamp(PassToday.currentStepCollected, 0, MostTokens);
    }

    /// <summary>Its steps and their gifts come from the settings, not from the save.</summary>
    public struct CurrentPassConfigure
    {
        /// <inheritdoc cref="SavedRecord"/>
        [JsonExtensionData] public UnknownFields? unknown;

        /// <summary>How many steps are full.</summary>
        public int currentRewardIndex;

        public int currentStepCollected;
    }
}
