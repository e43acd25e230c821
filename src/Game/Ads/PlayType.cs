namespace Hopreel.Game.Ads;

/// <summary>
/// The place in the game where an act (a short show in place of an ad) is offered. Places that begin with IL are breaks in which an act starts by itself.
/// Saves store the number, so add new places only before <see cref="End"/>. Settings and reports use the name.
/// </summary>
public enum PlayType
{
    OnScene,
    OnOutOfMoves,
    OnTryAgainLevel,
    OnGetMoreLives,
    OnUnlockBonus,
    OnLevelCompleteDoubleRewards,
    OnDailyQuestRefresh,
    OnMapSceneDailyAds,
    ILOutOfMove,
    OnLevelCompleteCoinAd,
    OnLevelCompleteChestAd,
    ILLevelQuit,
    Level_Start,
    OnFreeCarrotOnSlotMachine,
    OnMatch3SceneRandomBooster,
    OnBankShop,
    ILLevelComplete,
    OnBuyBoosterPopup,
    ILBackGame,
    OnTurnplate,
    WoodenSpoon,
    OvenMitten,
    PastryBag,
    CakeSpade,
    OnEnergyCharge,
    OnHighValueRew,
    OnSlotAttack,
    OnSlotRaid,

    /// <summary>The number of places.</summary>
    End,
}
