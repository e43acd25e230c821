using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>A new level may have brought the player past others. He hears of it back on the map, and not with every level.</summary>
public sealed class RankNews : SceneSingleton<RankNews>
{
    /// <summary>Seconds without any other news: those of the level come first.</summary>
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
            // Where he is now, he may rise even further.
            if (!UIGameWindow.MayTellNow) hasRisen = true;
            else if (asking.Result is { } around) UIPlayerLevelRankPopup.Tell(around);
        }
    }
}
