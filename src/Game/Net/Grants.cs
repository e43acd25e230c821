using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Net;

/// <summary>
/// Takes the gifts that the game server sends with its answers. The same save records that the player is owed a gift and that gift's number, so each gift
/// comes exactly once. The feature that has asked for a gift shows it. All other gifts are shown by <see cref="UIPostPopup"/>. If they are small, or no window
/// may open now, they only fly to their counters.
/// </summary>
public sealed class Grants : SceneSingleton<Grants>
{
    /// <summary>Seconds in which a feature must show the gifts that it has asked for. After that, they are shown without it.</summary>
    const float SecondsToShow = 1;

    /// <summary>All pieces of one kind of gift start flying to their counter within this many seconds.</summary>
    const float LaunchSeconds = .6f;

    readonly List<(string Source, GiftPack Pack, string Giver, PendingReward Reward)> unshown = [];

    /// <summary>Returns the gifts from this source that were not shown yet. The caller must let them fly to the player.</summary>
    public List<PendingReward> Fetch(string source) => Fetch(from => from == source);

    /// <summary>Shows the gifts from this source in their box, if there are any.</summary>
    public void OpenBox(string source, SkeletalTitle.TitleType title = SkeletalTitle.TitleType.Rewards)
    {
        var pack = unshown.Find(gift => gift.Source == source).Pack;
        if (Fetch(source) is { Count: > 0 } rewards)
            UIMainController.Window<UIOpenGiftBoxPopup>().Open(rewards, title, pack.box, textKey: pack.text);
    }

    /// <summary>
    /// The text for all gifts that no feature has shown, and the names of the players who have brought them. Without such players, it is the text that all
    /// these gifts have in common, or else a general text.
    /// </summary>
    internal (string TextKey, string Givers) UnshownGiftsText
    {
        get
        {
            string givers = string.Join(", ", unshown.Select(static gift => gift.Giver).Where(static giver => giver != "").Distinct());
            if (givers != "")
                return ($"{unshown.Find(static gift => gift.Giver != "").Pack.text}.From", givers);
            return (unshown.Select(static gift => gift.Pack.text).Distinct().ToList() is [not "" and var text] ? text : "Post.Text", "");
        }
    }

    /// <summary>Returns all gifts that no feature has shown.</summary>
    internal List<PendingReward> FetchAll() => Fetch(_ => true);

    /// <summary>
    /// Switches to the gift numbers and the save date of the account with this tag, because each server numbers gifts on its own and has its own copy of the
    /// save.
    /// </summary>
    /// <param name="lastTaken">
    /// Number of the last gift that the player has, according to the server. Used if the save has never been used with this account.
    /// </param>
    public static void SwitchAccount(string player, long lastTaken)
    {
        var progress = StorageController.Progress;
        // A save that was created after a loss does not name the account that this computer already has.
        if (progress.GrantedTo == "")
            progress.GrantedTo = AppUtils.GetUserTag();
        if (progress.GrantedTo == player)
            return;
        if (progress.GrantedTo != "")
        {
            progress.GrantsElsewhere[progress.GrantedTo] = progress.LastGrant;
            (progress.LastGrant, progress.LastLetter) = (progress.GrantsElsewhere.GetValueOrDefault(player, lastTaken), -1);
            progress.SavesElsewhere[progress.GrantedTo] = progress.LastSaveDate;
            progress.LastSaveDate = progress.SavesElsewhere.GetValueOrDefault(player, -1);
        }
        progress.GrantedTo = player;
    }

    /// <summary>Takes all gifts that are newer than the last one taken, up to the first one that this build does not know.</summary>
    public void Take(IReadOnlyList<Grant> grants)
    {
        if (grants.FirstOrDefault(IsNew) is not { } next)
            return;
        if (next.FindPack() == null)
        {
            // All later gifts must wait, too, because the save only records the number of the last gift taken.
            App.Log.Warn($"this gift and all later ones must wait for a build or a content bundle that knows it: {next}");
            return;
        }
        int before = unshown.Count;
        StorageController.Instance.SaveAutomaticChange(() => RecordGrants(grants));
        if (unshown.Count > before)
            Run(ShowUnfetched());
    }

    protected override void Init() => GameController.Instance.SoftResetBegins += unshown.Clear;

    static bool IsNew(Grant grant) => grant.number > StorageController.Progress.LastGrant;

    void RecordGrants(IReadOnlyList<Grant> grants)
    {
        var progress = StorageController.Progress;
        foreach (var grant in grants.Where(IsNew))
        {
            if (grant.FindPack() is not { } pack)
                break;
            if (progress.LastLetter < 0)
                progress.LastLetter = progress.LastGrant;
            if (grant.IsLetter)
                progress.LastLetter = grant.number;
            progress.LastGrant = grant.number;
            string giver = grant.giver == "" ? "" : KitName.GetDisplayName(grant.nick, grant.giver);
            unshown.AddRange(pack.RecordAsPending().Select(reward => (grant.source, pack, giver, reward)));
        }
    }

    List<PendingReward> Fetch(Predicate<string> isWanted)
    {
        // Skips gifts that the player has already received, because a switch to another save credits all pending rewards.
        List<PendingReward> fetched = [.. unshown.Where(gift => isWanted(gift.Source) && gift.Reward.AmountLeft > 0).Select(gift => gift.Reward)];
        unshown.RemoveAll(gift => isWanted(gift.Source));
        return fetched;
    }

    IEnumerator<Wait> ShowUnfetched()
    {
        yield return Wait.Seconds(SecondsToShow);
        yield return Wait.Until(() => unshown.Count == 0 || UIGameWindow.IsQuiet);
        if (UIGameWindow.MayInterrupt && !Goods.IsSmallReward(unshown.Select(gift => (gift.Reward.Goods!, gift.Reward.AmountLeft))))
            UIMainController.Open<UIPostPopup>();
        else
        {
            // Even without a window, the player is told who has brought the gifts.
            if (UnshownGiftsText is { Givers: not "" } words)
                UIInformationWindowPopup.Tell(words.TextKey, words.Givers);
            foreach (var reward in FetchAll())
                UIAnimationAssistant.main.Fly(reward, launchSeconds: LaunchSeconds);
        }
    }
}
