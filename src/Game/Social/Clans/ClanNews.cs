using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>
/// What others have decided for the player: his clan has sent him away, or it is his now. He hears of it on the map, also days later, and at
/// once where he looks at his clan.
/// </summary>
public sealed class ClanNews : SceneSingleton<ClanNews>
{
    /// <summary>Seconds without any other news: whatever opens would push these aside.</summary>
    const float Calm = 1;

    static OwnProfile Own => OwnProfile.Instance!;

    static ProfileData Data => StorageController.Part<ProfileData>();

    /// <summary>Tells what he has not heard yet, if there is anything.</summary>
    public static void Tell()
    {
        if (Own.SentAwayFrom is { } lost) UIInformationWindowPopup.Tell("clan.sentaway", KitName.Plain(lost.name));
        else if (Data.hasInherited && Own.Clan is { } clan) UIInformationWindowPopup.Tell("clan.inherited", KitName.Plain(clan.name));
        else return;
        if (Own.Clan == null) Data.clan = null;
        Data.hasInherited = false;
        StorageController.Instance!.SaveAll();
    }

    protected override void OnStart()
    {
        Run(Follow());
        Run(LookOut());
    }

    static IEnumerator<Wait> Follow()
    {
        while (true)
        {
            var known = GameServer.Instance!.Tent;
            yield return Wait.Until(() => GameServer.Instance.Tent != known);
            GameServer.Instance.RequestUserProfile(AppUtils.GetUserTag());
        }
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
