using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// Compatibility with earlier builds, which have no <see cref="PlayedMoments"/> and may still run on the player's second computer. These builds give a save a
/// new name whenever the player makes progress. They compare the names to find out whether one save is a continuation of another. When no such build is in
/// use any more, delete this file, and the calls that then no longer compile.
/// </summary>
partial class SaveUserData
{
    /// <summary>How many moments each name from an earlier build stands for. This is an assumption, because the true number is not known.</summary>
    const int AssumedMoments = 100;

    string DescribeCounts() => string.Join(' ', [.. Played, .. Owned.Select(static owned => owned.Count)]);

    /// <summary>If an earlier build has written this save, adds the save's names to the history, each as a stretch of play.</summary>
    /// <param name="copyDate">
    /// The Unix time of the save if it is the server's copy, otherwise 0. The server also tells this time to the computer that sent the copy, and earlier
    /// builds use it in the save's name.
    /// </param>
    public void AddEarlierBuildHistory(long copyDate = 0)
    {
        var (progress, moments, had) = (progressData, progressData.Moments, progressData.Moments.Had);
        MarkAsCounted();
        if (moments.Had == had)
            return;
        if (copyDate > 0 && LocalStorage.Instance.CachedUserProgress is { } here && IsSentFrom(here))
        {
            moments.Stretches = new(here.progressData.Moments.Stretches);
            return;
        }
        string name = $"{progress.syncValue} {DescribeCounts()}";
        string[] latest =
            progress.SavedAs == DescribeCounts()
                ? [progress.SavedIn]
                : [progress.SavedIn, $"{progress.LastSaveDate}", name, copyDate > 0 ? $"{progress.syncValue} {copyDate}" : name];
        foreach (string earlier in progress.EarlierCopies)
            PlayedMoments.AddStretch(moments.Left, StretchOf(earlier), AssumedMoments);
        if (moments.Had != new SaveUserData().DescribeProgress())
            foreach (string played in latest)
                PlayedMoments.AddStretch(moments.Stretches, StretchOf(played), AssumedMoments);
        progress.EarlierCopies.AddRange(latest);
        (progress.SavedAs, progress.SavedIn) = (DescribeCounts(), latest[^1]);

        // Removes the sync value in front of the space, because another save may know only the rest of the name: what the player had, or the date.
        static string StretchOf(string name) => name[(name.IndexOf(' ') + 1)..];
    }

    // Whether this save, which is the server's copy, was sent from this computer and is not newer than the local save. If so, only the server's response was
    // lost.
    bool IsSentFrom(SaveUserData here) => here.progressData.syncValue == progressData.syncValue && here.userData.onlineTime >= userData.onlineTime;

    void NameForEarlierBuilds()
    {
        var (stretch, moments) = progressData.Moments.Stretches.LastOrDefault();
        if (progressData.SavedAs != DescribeCounts())
            (progressData.SavedAs, progressData.SavedIn) = (DescribeCounts(), $"{stretch}.{moments}");
    }

    void TakeNamesOf(SaveUserData other, bool isChosen)
    {
        var (progress, left) = (progressData, other.progressData);
        if (isChosen)
            progress.ChosenOver = left.LastSaveDate;
        progress.EarlierCopies =
        [
            .. left.EarlierCopies.Union(progress.EarlierCopies).Union([left.SavedIn, progress.SavedIn]).TakeLast(PlayedMoments.MaxStretches),
        ];
    }
}

/// <summary>Fields by which earlier builds compare saves.</summary>
partial class ProgressData
{
    /// <summary>The name that the save has at present for earlier builds.</summary>
    public string SavedIn = "";

    /// <summary>What the player had when the save got the name in <see cref="SavedIn"/>.</summary>
    public string SavedAs = "";

    /// <summary>The <see cref="LastSaveDate"/> of the last save that the player has chosen to give up for this one.</summary>
    public long ChosenOver;

    /// <summary>The names of the saves that this one continues or has replaced.</summary>
    [JsonPropertyName("EarlierSyncValues")]
    public List<string> EarlierCopies = [];
}
