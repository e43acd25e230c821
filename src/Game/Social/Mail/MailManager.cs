using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Mail;

/// <summary>Letters from the fair's people: the moments that bring one, and those that wait until the player has time to read.</summary>
public sealed class MailManager : SceneSingleton<MailManager>
{
    bool isHere;

    public event Action? OnAddMail, OnRemoveMail;

    /// <summary>The keys of those that wait, the oldest first.</summary>
    public List<string> mails => Data.mails;

    static MailData Data => StorageController.Part<MailData>();

    /// <summary>Somebody at the fair has written: a row of content/settings/Mails.json. Note in the same frame that he has, and a kill brings no second one.</summary>
    public void AddMail(string mailName)
    {
        mails.Add(mailName);
        OnAddMail.Raise();
    }

    public void RemoveMail(string mailName)
    {
        if (mails.Remove(mailName)) OnRemoveMail.Raise();
    }

    /// <summary>Opens the oldest. What has no words, since it came with content that is gone, is dropped.</summary>
    public void OpenNext()
    {
        while (mails is [var key, ..] && !Open(key)) { }
    }

    /// <summary>Takes one out of the post and opens it. From that frame on its gifts are the player's.</summary>
    /// <returns>Whether there is anything to read.</returns>
    public bool Open(string key)
    {
        bool waits = mails.Contains(key);
        RemoveMail(key);
        if (!waits || Mails.GetMail(key) is not { } letter) return false;
        UIMailPopup.Open(letter, new GiftPack { Name = key, gifts = letter.gifts }.Owe());
        return true;
    }

    /// <summary>After an update of the game the fair writes, once for each.</summary>
    public void CheckUpdateAward()
    {
        var (settings, progress) = (ResourceManager.GetGeneralSettings(), StorageController.Progress);
        int build = settings.GetBuildNumber(), last = progress.LastSaveBuildNumber;
        if (settings.DontCheckUpdateAward || build <= last) return;
        progress.LastSaveBuildNumber = build;
        // Whoever has just begun has nothing older to compare it with.
        if (last > 0) Come("build", build);
    }

    protected override void Init()
    {
        GameController.Instance!.LevelReached += level => Come("level", level);
        GameController.Instance.Leaving += () => isHere = false;
        // The one from another computer may be of yesterday.
        GameServer.Instance!.SaveAdopted += () => isHere = false;
        AreaController.FairOpened += fair => Come("fair", fair);
    }

    protected override void OnUpdate()
    {
        // Whoever plays past midnight has not come back.
        if (isHere || !GameServerTimer.IsKnown) return;
        isHere = true;
        if (DateTimeUtils.MoveOn(ref Data.day)) Come("day", ++Data.visits);
    }

    void Come(string moment, int number)
    {
        foreach (var (key, letter) in Mails.All)
            if (letter.moment == moment && (letter.at == 0 || letter.at == number) && !mails.Contains(key)) AddMail(key);
    }
}
