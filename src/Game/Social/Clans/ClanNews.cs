using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>
/// What others have decided for the player: his clan has sent him away, or it is his now. He reads of it on the map, also days later, and at
/// once where he looks at his clan. It waits until he has closed it himself.
/// </summary>
public sealed class ClanNews : SceneSingleton<ClanNews>
{
    /// <summary>Seconds without any other news: whatever greets him comes first.</summary>
    const float Calm = 1;

    static OwnProfile Own => OwnProfile.Instance!;

    static ProfileData Data => StorageController.Part<ProfileData>();

    /// <summary>Tells what he has not heard yet, if there is anything and no question is in front of him.</summary>
    public static void Tell()
    {
        if (UIMainController.Window<UIAlertWindowPopup>().IsWindowVisible()) return;
        if (Own.SentAwayFrom is { } lost) Tell("clan.sentaway", WhatIsLost(KitName.Plain(lost.name)), Forget);
        else if (Data.hasInherited && Own.Clan is { } clan)
            Tell("clan.inherited", Language.Get("clan.inherited", KitName.Plain(clan.name)), static () => Data.hasInherited = false);
    }

    protected override void OnStart()
    {
        GameServer.Instance!.Checked += Compare;
        Run(LookOut());
    }

    static void Tell(string key, string text, Action whenRead)
    {
        var news = new AlertPopupParameters
        {
            TitleText = Language.Get($"{key}.Title"), DescriptionText = text, ButtonAcceptText = Language.Get("Button.OK"), ShowButtonDenied = false,
        };
        UIAlertWindowPopup.Ask(news, _ =>
        {
            whenRead();
            StorageController.Instance!.SaveAll();
        });
    }

    // He may have joined another one since.
    static void Forget()
    {
        if (Own.Clan == null) Data.clan = null;
    }

    static string WhatIsLost(string clan) => Own.Profile.sentuntil - GameServerTimer.GetServerTime() is > 0 and var away
        ? Language.Get("clan.sentaway", clan, Countdown.TimeText((int)away))
        : Language.Get("clan.sentaway.Over", clan);

    // The server names his clan and who leads it. Whoever was sent away at once has never heard that he was in.
    static void Compare(CheckData news)
    {
        if (news.clantag != Own.Profile.clantag || (Own.Clan is { } clan && clan.foundertag != news.foundertag))
            GameServer.Instance!.RequestUserProfile(AppUtils.GetUserTag());
    }

    IEnumerator<Wait> LookOut()
    {
        while (true)
        {
            yield return Wait.Until(static () => Own.SentAwayFrom != null || (Data.hasInherited && Own.Clan != null));
            yield return Wait.For(Run(UIGameWindow.WaitForCalm(Calm)));
            Tell();
        }
    }
}
