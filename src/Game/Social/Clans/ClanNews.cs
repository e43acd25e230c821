using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>
/// Tells the player that their clan has removed them, or that they have become its leader. The message appears on the map, even days later, or at once if the
/// player is looking at their clan. It appears again until the player has closed it themselves.
/// </summary>
public sealed class ClanNews : SceneSingleton<ClanNews>
{
    /// <summary>Seconds without other messages on the map before this one appears, so that the greetings come first.</summary>
    const float QuietSeconds = 1;

    static OwnProfile Own => OwnProfile.Instance;

    static ProfileData Data => StorageController.Part<ProfileData>();

    /// <summary>Shows the news that the player has not read yet, if there is any and no other question is open.</summary>
    public static void Tell()
    {
        if (UIMainController.Window<UIAlertWindowPopup>().IsWindowVisible())
            return;
        if (Own.RemovedFromClan is { } lost)
            Tell("clan.sentaway", GetRemovalText(KitName.Sanitize(lost.name)), ForgetRemoval);
        else if (Data.hasInherited && Own.Clan is { } clan)
            Tell("clan.inherited", Language.Get("clan.inherited", KitName.Sanitize(clan.name)), static () => Data.hasInherited = false);
    }

    protected override void OnStart()
    {
        GameServer.Instance.NewsReceived += Compare;
        Run(WatchForNews());
    }

    static void Tell(string key, string text, Action whenRead)
    {
        var news = new AlertPopupParameters
        {
            TitleText = Language.Get($"{key}.Title"),
            DescriptionText = text,
            ButtonAcceptText = Language.Get("Button.OK"),
            ShowButtonDenied = false,
        };
        UIAlertWindowPopup.Ask(news, _ =>
        {
            whenRead();
            StorageController.Instance.SaveAll();
        });
    }

    // Deletes the stored clan that has removed the player. If the player has already joined another clan, that one is stored instead, and is kept.
    static void ForgetRemoval()
    {
        if (Own.Clan == null)
            Data.clan = null;
    }

    static string GetRemovalText(string clan) =>
        Own.Profile.sentuntil - GameServerTimer.GetServerTime() is > 0 and var away
            ? Language.Get("clan.sentaway", clan, Countdown.TimeText((int)away))
            : Language.Get("clan.sentaway.Over", clan);

    // Loads the player's profile if the server names another clan or leader than the game knows. There is no difference, and so no message, if the player was
    // removed before the game knew that they had joined.
    static void Compare(CheckData news)
    {
        if (news.clantag != Own.Profile.clantag || (Own.Clan is { } clan && clan.foundertag != news.foundertag))
            GameServer.Instance.RequestUserProfile(AppUtils.GetUserTag());
    }

    IEnumerator<Wait> WatchForNews()
    {
        while (true)
        {
            yield return Wait.Until(static () => Own.RemovedFromClan != null || (Data.hasInherited && Own.Clan != null));
            yield return Wait.For(Run(UIGameWindow.WaitUntilMayOpenWindow(QuietSeconds)));
            Tell();
        }
    }
}
