namespace Hopreel.Game.Ads;

/// <summary>Where an ad is offered. The number is its place in settings and counters, the name goes into keys and reports.</summary>
public enum PlayType
{
    OnScene, OnOutOfMoves, OnTryAgainLevel, OnGetMoreLives, OnUnlockBonus, OnLevelCompleteDoubleRewards, OnDailyQuestRefresh,
    OnMapSceneDailyAds, ILOutOfMove, OnLevelCompleteCoinAd, OnLevelCompleteChestAd, ILLevelQuit, Level_Start,
    OnFreeCarrotOnSlotMachine, OnMatch3SceneRandomBooster, OnBankShop, ILLevelComplete, OnBuyBoosterPopup, ILBackGame,
    OnTurnplate, WoodenSpoon, OvenMitten, PastryBag, CakeSpade, OnEnergyCharge, OnHighValueRew, OnSlotAttack, OnSlotRaid,
    /// <summary>How many there are.</summary>
    End,
}
