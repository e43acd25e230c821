using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Map.Travel;

namespace Hopreel.Game.Social.Mail;

/// <summary>
/// Manages the letters from people at the fair (the map). Adds each letter when the event that brings it happens, and keeps it until the player reads it.
/// </summary>
public sealed class MailManager : SceneSingleton<MailManager>
{
    public event Action? OnAddMail,
        OnRemoveMail;

    /// <summary>Keys of the letters that wait for the player, oldest first.</summary>
    public List<string> mails => Data.mails;

    /// <summary>
    /// Key of the oldest letter that has a text; null if there is none. A letter without a text waits until its content bundle has been downloaded. On a new
    /// computer, that happens only after the player has entered the map.
    /// </summary>
    public string? NextMail => mails.Find(static key => Mails.GetMail(key) != null);

    static MailData Data => StorageController.Part<MailData>();

    /// <summary>
    /// Adds a letter from somebody at the fair, a row of content/settings/Mails.json. The caller must
    /// record in the same frame that the letter was sent: otherwise, a crash could bring it twice.
    /// </summary>
    public void AddMail(string mailName)
    {
        mails.Add(mailName);
        OnAddMail.Raise();
    }

    public void RemoveMail(string mailName)
    {
        if (mails.Remove(mailName))
            OnRemoveMail.Raise();
    }

    /// <summary>Opens the oldest letter that has a text.</summary>
    public void OpenNext()
    {
        if (NextMail is { } key)
            Open(key);
    }

    /// <summary>Removes a letter from the inbox and opens it. From that frame on, its gifts belong to the player.</summary>
    /// <returns>Whether there was a letter to open.</returns>
    public bool Open(string key)
    {
        if (!mails.Contains(key) || Mails.GetMail(key) is not { } letter)
            return false;
        RemoveMail(key);
        UIMailPopup.Open(letter, new GiftPack { gifts = letter.gifts }.RecordAsPending(key));
        return true;
    }

    /// <summary>Adds the letter that the player gets after each update of the game.</summary>
    public void CheckUpdateAward()
    {
        var (settings, progress) = (ResourceManager.GetGeneralSettings(), StorageController.Progress);
        int build = settings.GetBuildNumber(),
            last = progress.LastSaveBuildNumber;
        if (settings.DontCheckUpdateAward || build <= last)
            return;
        progress.LastSaveBuildNumber = build;
        // New players get no such letter, because they have not updated the game.
        if (last > 0)
            AddMailFor("build", build);
    }

    protected override void Init()
    {
        GameController.Instance.LevelReached += level => AddMailFor("level", level);
        AreaController.FairOpened += fair => AddMailFor("fair", fair);
    }

    protected override void OnUpdate()
    {
        if (GameServerTimer.CanStartNewDay && DateTimeUtils.TryStartNewDay(ref Data.day))
            AddMailFor("day", ++Data.visits);
    }

    void AddMailFor(string moment, int number)
    {
        foreach (var (key, letter) in Mails.All)
            if (letter.moment == moment && (letter.at == 0 || letter.at == number) && !mails.Contains(key))
                AddMail(key);
    }
}
