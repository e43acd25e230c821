/*
 * Adds fields to the player's record that mostly just hold their defaults or what was loaded; the
 * shown code still updates two of them, wakeupCount when the player comes back and appLastLoginVer
 * through InitOrUpdateUserData.
 */
namespace Hopreel.Common.Core.Save;

/// <summary>Fields that the game does not read today. They stay because other builds and other programs that read saves may rely on them.</summary>
partial class UserData
{
    public Vector3 cameraPosition;
    public string lastLoginIP = "";
    public string regTime = "";
    public string regIP = "";
    public string facebookid = "";
    public string facebookName = "";
    public string pictureUrl = "";
    /// <summary>
    /// GameController.ComeBack adds one when the minimised game becomes visible again, before it
    /// works out the absence.
    /// </summary>
    public int wakeupCount;
    /// <summary>
    /// Overwritten with the running version on each InitOrUpdateUserData call, whereas appRegVer is
    /// filled only while empty and so keeps the first version.
    /// </summary>
    public string appLastLoginVer = "";
    /// <summary>
    /// Starts at 60 in a new record, not at 0.
    /// </summary>
    public int SkillScore = 60;
    public float pFocus,
        pSwapFail,
        pNoHintMove,
        pMovesDelay,
        pMovesLeft,
        pFinishRate;
    public int SwapFails;
    public float MovesDelay;
    public int MCombineH,
        MCombineV,
        MCombineFish,
        MCombineSquare,
        MCombineRainbow;
    public int TotalMove,
        TotalMovesLeft,
        TotalFinishRate,
        TotalSetupWin,
        TotalSetupFail,
        NoHintMove,
        DeGrati;
    public int TapRainbow,
        TapTakeOff,
        TapBombs,
        SwapRainbow,
        SwapBombs;
    public int MixRainbow,
        MixHSquare,
        MixTakOff,
        MixDbRainbow,
        MixDbFish,
        MixDbStripped,
        MixDbSquare;
    public int TotalSetup,
        Revivies,
        Retries,
        OutOfMoves,
        QuitLevels,
        OFMLackCoins,
        RequestLives,
        SendClanLives;
    public int OFMNStageOne,
        OFMNStageTwo,
        OFMNStageEasy;
}
