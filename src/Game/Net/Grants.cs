using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Net;

/// <summary>
/// Takes what the game server gives, whatever answer brings it. One save says that it is owed to the player and up to which number he has
/// been paid, so each comes once. Whoever has asked for it shows it; what nobody shows, the post brings.
/// </summary>
public sealed class Grants : SceneSingleton<Grants>
{
    /// <summary>Seconds that whoever has asked for something has to show it.</summary>
    const float Courtesy = 1;

    /// <summary>Seconds in which each kind sets out for its counter.</summary>
    const float LeavingTime = .6f;

    readonly List<(string Source, GiftPack Pack, string Giver, PendingReward Reward)> unseen = [];

    /// <summary>What has come from there and was not shown yet. Let it fly to the player.</summary>
    public List<PendingReward> Fetch(string source) => Fetch(from => from == source);

    /// <summary>Hands over what has come from there in its box, if anything has.</summary>
    public void OpenBox(string source)
    {
        var pack = unseen.Find(gift => gift.Source == source).Pack;
        if (Fetch(source) is { Count: > 0 } rewards)
            UIMainController.Window<UIOpenGiftBoxPopup>().Open(rewards, SkeletalTitle.TitleType.Rewards, pack.box, textKey: pack.text);
    }

    /// <summary>What is said of all that nobody else has shown: who has brought some of it, or else its own words, if they are the same for all of it.</summary>
    internal (string TextKey, string Givers) Words
    {
        get
        {
            string givers = string.Join(", ", unseen.Select(static gift => gift.Giver).Where(static giver => giver != "").Distinct());
            if (givers != "") return ($"{unseen.Find(static gift => gift.Giver != "").Pack.text}.From", givers);
            return (unseen.Select(static gift => gift.Pack.text).Distinct().ToList() is [not "" and var text] ? text : "Post.Text", "");
        }
    }

    /// <summary>All that nobody else has shown.</summary>
    internal List<PendingReward> FetchAll() => Fetch(_ => true);

    /// <summary>Counts on from the last that the player has got under this tag: each server has numbers of its own, and a copy of the save.</summary>
    /// <param name="taken">Up to which the server has seen him take them, for a save that has not been there yet.</param>
    public static void GoOnAs(string player, long taken)
    {
        var progress = StorageController.Progress;
        // Older saves don't tell.
        if (progress.GrantedTo == "") progress.GrantedTo = AppUtils.GetUserTag();
        if (progress.GrantedTo == player) return;
        if (progress.GrantedTo != "")
        {
            progress.GrantsElsewhere[progress.GrantedTo] = progress.LastGrant;
            (progress.LastGrant, progress.LastLetter) = (progress.GrantsElsewhere.GetValueOrDefault(player, taken), -1);
            progress.SavesElsewhere[progress.GrantedTo] = progress.LastSaveDate;
            progress.LastSaveDate = progress.SavesElsewhere.GetValueOrDefault(player, -1);
        }
        progress.GrantedTo = player;
    }

    /// <summary>Takes each that is newer than what the player has got.</summary>
    public void Take(IReadOnlyList<Grant> grants)
    {
        if (grants.FirstOrDefault(IsNew) is not { } next) return;
        if (next.FindPack() == null)
        {
            // Nor do those behind it come: they would have to be paid out of turn.
            App.Log.Warn($"grant {next.number} must wait for a build that knows it");
            return;
        }
        int before = unseen.Count;
        StorageController.Instance!.SaveUnplayed(() => Note(grants));
        if (unseen.Count > before) Run(CallPost());
    }

    protected override void Init() => GameController.Instance!.SoftResetBegins += unseen.Clear;

    static bool IsNew(Grant grant) => grant.number > StorageController.Progress.LastGrant;

    void Note(IReadOnlyList<Grant> grants)
    {
        var progress = StorageController.Progress;
        foreach (var grant in grants.Where(IsNew))
        {
            if (grant.FindPack() is not { } pack) break;
            if (progress.LastLetter < 0) progress.LastLetter = progress.LastGrant;
            if (grant.IsLetter) progress.LastLetter = grant.number;
            progress.LastGrant = grant.number;
            string giver = grant.giver == "" ? "" : KitName.Called(grant.nick, grant.giver);
            unseen.AddRange(pack.Owe().Select(reward => (grant.source, pack, giver, reward)));
        }
    }

    List<PendingReward> Fetch(Predicate<string> isWanted)
    {
        // A start that came in between has handed it over.
        List<PendingReward> fetched = [.. unseen.Where(gift => isWanted(gift.Source) && gift.Reward.Left > 0).Select(gift => gift.Reward)];
        unseen.RemoveAll(gift => isWanted(gift.Source));
        return fetched;
    }

    IEnumerator<Wait> CallPost()
    {
        yield return Wait.Seconds(Courtesy);
        yield return Wait.Until(() => unseen.Count == 0 || UIGameWindow.IsQuiet);
        if (UIGameWindow.MayTell && !Goods.AreLittle(unseen.Select(gift => (gift.Reward.Goods!, gift.Reward.Left)))) UIMainController.Open<UIPostPopup>();
        else
        {
            // Who has brought it is told all the same.
            if (Words is { Givers: not "" } words) UIInformationWindowPopup.Tell(words.TextKey, words.Givers);
            foreach (var reward in FetchAll()) UIAnimationAssistant.main.Fly(reward, within: LeavingTime);
        }
    }
}
