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
        // The ranking starts again every month. The player then passes everybody who is behind them and has points.
        bool isNewMonth = !DateTimeUtils.IsValidThisMonthMills(Data.climbedAt * 1000);
        FriendInfoS[] passed = [.. players.Skip(own + 1).Where(player => isNewMonth ? player.totalscore > 0 : Data.ahead.Contains(player.usertag))];
        var ahead = players.Take(own).Select(static player => player.usertag);
        if (isNewMonth || passed.Length > 0)
            (Data.ahead, Data.climbedAt) = ([.. ahead], GameServerTimer.GetServerTime());
        else
            Data.ahead = [.. ahead.Union(Data.ahead)];
        if (passed.Length == 0)
            return;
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
