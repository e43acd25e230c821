using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>After the player has reached a new level, tells them on the map whom they have passed in the ranking. This happens once an hour at most.</summary>
public sealed class RankNews : SceneSingleton<RankNews>
{
    /// <summary>Seconds without other messages on the map before this one appears, so that messages about the new level come first.</summary>
    const float QuietSeconds = 2;

    const int MinSecondsBetweenNews = 3600;

    bool hasRisen;

    protected override void OnStart()
    {
        GameController.Instance.LevelReached += _ => hasRisen = true;
        Run(WatchForNews());
    }

    IEnumerator<Wait> WatchForNews()
    {
        while (true)
        {
            yield return Wait.Until(() => hasRisen && UIGameWindow.IsMapVisible);
            hasRisen = false;
            if (GameServerTimer.GetServerTime() - StorageController.Part<ProfileData>().climbedAt is >= 0 and < MinSecondsBetweenNews)
                continue;
            yield return Wait.Until(() => GameServer.Instance.IsServerUpToDate);
            yield return Wait.For(Run(UIGameWindow.WaitUntilMayInterrupt(QuietSeconds)));
            var asking = GameServer.Instance.RequestPersonalRankList(ListType.PersonalRankMonthAround);
            yield return Wait.For(asking);
            // If the player is busy again, they are told later, when they may have climbed even further.
            if (!UIGameWindow.MayInterruptNow)
                hasRisen = true;
            else if (asking.Result is { } around)
                UIPlayerLevelRankPopup.OpenIfClimbed(around);
        }
    }
}
