namespace Hopreel.Game.Seasonal.Pass;

/// <summary>A snapshot of the player's progress on the season pass. Compared with an earlier one to animate what is new.</summary>
/// <param name="CompletedSteps">How many steps are completed.</param>
/// <param name="Collected">Tokens collected for the next step.</param>
/// <param name="CoinsInBank">Coins in the bank that follows the last step.</param>
/// <param name="HasGoldenTicket">Whether the golden side is unlocked.</param>
public readonly record struct PassProgress(int CompletedSteps, int Collected, int CoinsInBank, bool HasGoldenTicket = false)
{
    /// <summary>Whether all steps are completed, so that further tokens fill the bank.</summary>
    public bool IsBankOpen => CompletedSteps > 0 && CompletedSteps == VintoPassPresetSettings.Current.steps.Count;

    /// <summary>Whether further tokens bring nothing in this season.</summary>
    public bool IsBankFull => IsBankOpen && CoinsInBank >= VintoPassPresetSettings.Current.bankMost;
}
