using System.Text.Json.Serialization;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>Part of the save: the player's progress on the season pass, and which gifts they have taken.</summary>
public sealed class VintoPassData : BaseData
{
    /// <summary>Nobody can collect more tokens in a month. Keeps a damaged save from making the game count for a very long time.</summary>
    const int MaxTokens = 99_999;

    /// <summary>Whether the player has been told about the season.</summary>
    public bool IsStartShown;

    /// <summary>The end of the player's current season, in seconds since 1970; 0 before the first season. It also identifies the season.</summary>
    public int CurrentVintoPassEndingTime;

    /// <summary>The end of the season for which the player last got the golden ticket.</summary>
    public int PayedVintoPassEndingTime;

    /// <summary>Coins in the bank.</summary>
    public int CoinsCollected;

    /// <summary>
    /// The completed steps and the coins in the bank at the end of the last season, if the player did not have its golden ticket. Otherwise 0.
    /// </summary>
    public int StepsMissed,
        CoinsMissed;

    /// <summary>The end of the last season that the player has not been told about yet, and the steps that they had completed in it.</summary>
    public int FarewellTo,
        FarewellSteps;

    /// <summary>Tokens that the machine has counted, but that have not arrived at the pass yet.</summary>
    public int collected;

    /// <summary>For each step, 1 if its gifts were taken: on the free side, and on the golden side.</summary>
    public List<int> freeclaim = [],
        payclaim = [];

    public CurrentPassConfigure PassToday;

    public override void Apply()
    {
        collected = Math.Clamp(collected, 0, MaxTokens);
        CoinsCollected = Math.Max(CoinsCollected, 0);
        PassToday.currentRewardIndex = Math.Max(PassToday.currentRewardIndex, 0);
        PassToday.currentStepCollected = Math.Clamp(PassToday.currentStepCollected, 0, MaxTokens);
    }

    /// <summary>The progress in the current season. The steps and their gifts are in the settings, not in the save.</summary>
    public struct CurrentPassConfigure
    {
        /// <inheritdoc cref="SavedRecord"/>
        [JsonExtensionData]
        public UnknownFields? unknown;

        /// <summary>How many steps are completed.</summary>
        public int currentRewardIndex;

        public int currentStepCollected;
    }
}
