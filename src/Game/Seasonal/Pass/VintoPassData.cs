using System.Text.Json.Serialization;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>Part of the save: the player's progress on the season pass, and which gifts they have taken.</summary>
public sealed class VintoPassData : BaseData
{
    /// <summary>
    /// More tokens than anybody can collect in a month. Without this limit, a corrupt save could keep <see cref="VintoPassController.Advance"/> busy for
    /// a very long time.
    /// </summary>
    const int MaxTokens = 99_999;

    /// <summary>Whether the player has been told about the season.</summary>
    public bool IsStartShown;

    /// <summary>The Unix time at which the player's current season ends. 0 before the first season. Also identifies the season.</summary>
    public int CurrentVintoPassEndingTime;

    /// <summary>The Unix time at which the season of the player's latest golden ticket ends.</summary>
    public int PayedVintoPassEndingTime;

    /// <summary>Coins in the bank that follows the last step.</summary>
    public int CoinsCollected;

    /// <summary>Completed steps of the last season whose golden gifts the player did not get, because they had no golden ticket.</summary>
    public int StepsMissed;

    /// <summary>Coins in the bank of the last season that the player did not get, because they had no golden ticket.</summary>
    public int CoinsMissed;

    /// <summary>The Unix time at which the last season ended. Used to tell the player about its end.</summary>
    public int FarewellTo;

    /// <summary>How many steps the player had completed when the last season ended. Used to tell the player about its end.</summary>
    public int FarewellSteps;

    /// <summary>Tokens that the player has collected at the slot machine, but that are not part of <see cref="PassToday"/> yet.</summary>
    public int collected;

    /// <summary>For each step, 1 if the player has taken its free gifts.</summary>
    public List<int> freeclaim = [];

    /// <summary>For each step, 1 if the player has taken its golden gifts.</summary>
    public List<int> payclaim = [];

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
