using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Sharing;

namespace Hopreel.Game.Social.Ranks;

/// <summary>
/// Shows whom the player has passed by reaching a new level: their row climbs to its new place in the
/// month's ranking. The window closes by itself, unless the player scrolls the list or is first.
/// </summary>
public sealed class UIPlayerLevelRankPopup : UIBaseWindow
{
    const float ListHeight = 814,
        ReadingSeconds = 3;

    readonly Caption headline = PopupPanel.Paragraph();
    readonly SceneObject standings = new("Standings") { Width = PopupPanel.ContentWidth, Height = ListHeight };
    readonly LongList<UIGlobalRankPlayerItem, Ranked<FriendInfoS>> list = new(PopupPanel.ContentWidth, ListHeight);

    readonly ShareButton share = new() { Anchor = Anchor.TopLeft, Position = new(42, -30) };

    static ProfileData Data => StorageController.Part<ProfileData>();

    /// <summary>Opens the window if the player has passed anybody since it was last shown.</summary>
    public static void OpenIfClimbed(FriendList around)
    {
        var players = around.arrfriendinfo;
        int own = players.FindIndex(player => player.IsMe);
        if (own < 0)
            return;
        // What was stored in an earlier month does not count, because the ranking starts again every month.
        var (before, behind) = DateTimeUtils.IsValidThisMonthMills(Data.climbedAt * 1000) ? (Data.climbedTo, Data.behind) : (0, []);
        // A player who has moved ahead since then can be passed again.
        behind.RemoveAll(tag => players.Take(own).Any(player => player.usertag == tag));
        FriendInfoS[] followers = [.. players.Skip(own + 1)];
        FriendInfoS[] passed = [.. followers.Where(player => player.totalscore > before && !behind.Contains(player.usertag))];
        if (passed.Length == 0)
            return;
        (Data.climbedTo, Data.climbedAt) = (players[own].totalscore, GameServerTimer.GetServerTime());
        Data.behind = [.. followers.Select(static player => player.usertag)];
        StorageController.Instance.SaveAll();
        UIUserInputWindow.AskForNameBefore("Climb", _ => UIMainController.Window<UIPlayerLevelRankPopup>().Open(around.Ranking, own, passed), canCancel: false);
    }

    protected internal override void Layout()
    {
        standings.Add(list);
        var panel = new PopupPanel("LevelRank.Title")
        {
            Gap = 24,
            Padding = new(80, 116, 80, 76),
            Children = [headline, standings],
        };
        panel.Frame.Add(share);
        Show(panel);
    }

    void Open(List<Ranked<FriendInfoS>> ranking, int own, FriendInfoS[] passed)
    {
        string nearest = passed[0].DisplayName;
        headline.SetText(() => passed.Length == 1 ? Language.Get("LevelRank.One", nearest) : Language.Get("LevelRank.More", nearest, passed.Length - 1));
        list.StartsAt = _ => own;
        list.Show(ranking);
        share.Active = false;
        OpenWindow();
        // Players who were behind before may be between those who were passed.
        Run(Climb(ranking, ranking.FindIndex(row => row.Participant == passed[^1]), own));
    }

    IEnumerator<Wait> Climb(List<Ranked<FriendInfoS>> ranking, int from, int own)
    {
        PreventWindowEscape(true);
        yield return Wait.For(standings.Add(new RankClimb<UIGlobalRankPlayerItem, FriendInfoS>(list, ranking, from, own)).Play());
        PreventWindowEscape(false);
        if (ranking[own].Place == 0)
        {
            share.Offer(SysShareType.GotFirstPlace);
            yield break;
        }
        float seen = list.Content!.Y;
        yield return Wait.Seconds(ReadingSeconds);
        if (list.Content.Y == seen && IsWindowCompletelyOpen())
            CloseWindow();
    }
}
