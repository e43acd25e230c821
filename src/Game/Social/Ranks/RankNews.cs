using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>After the player has reached a new level, tells them on the map whom they have passed in the ranking. This happens once an hour at most.</summary>
public sealed class RankNews : SceneSingleton<RankNews>
{
    /// <summary>Seconds without other news before this one is shown, so that news about the level comes first.</summary>
    const float Calm = 2;

    const int SecondsApart = 3600;

    bool hasRisen;

    protected override void OnStart()
    {
        GameController.Instance!.LevelReached += _ => hasRisen = true;
        Run(LookOut());
    }

    IEnumerator<Wait> LookOut()
    {
        while (true)
        {
            yield return Wait.Until(() => hasRisen && UIGameWindow.IsWatched);
            hasRisen = false;
            if (DateTimeUtils.GetCurrentTime() - StorageController.Part<ProfileData>().climbedAt is >= 0 and < SecondsApart) continue;
            yield return Wait.Until(() => GameServer.Instance!.KnowsAll);
            yield return Wait.For(Run(UIGameWindow.WaitForTurn(Calm)));
            var asking = GameServer.Instance!.RequestPersonalRankList(ListType.PersonalRankMonthAround);
            yield return Wait.For(asking);
            // The player is busy again. They are told later, when they may have climbed even further.
            if (!UIGameWindow.MayTellNow) hasRisen = true;
            else if (asking.Result is { } around) UIPlayerLevelRankPopup.Tell(around);
        }
    }
}
