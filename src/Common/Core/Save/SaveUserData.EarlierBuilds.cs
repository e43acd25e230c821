using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// Earlier builds know no <see cref="PlayedMoments"/>: they give each save a name as soon as the player has something else, and look whether another save has
/// come from that. One of them may still run on his second computer. Once none does, this file goes, with the three calls that no longer compile.
/// </summary>
partial class SaveUserData
{
    /// <summary>Nobody knows how much he has played up to such a name.</summary>
    const int Unknown = 100;

    /// <summary>If an earlier build has written this save, each of its names is a stretch of play.</summary>
    /// <param name="copy">The date of the save, if it is the server's copy. The build that has sent it hears that date, and names it by that.</param>
    public void ReadEarlierBuild(long copy = 0)
    {
        var (progress, moments, has) = (progressData, progressData.Moments, WhatCounts());
        // The others have counted up to what is in it.
        if (moments.Had == has || has == new SaveUserData().WhatCounts()) return;
        moments.Had = has;
        // It was sent from here, and the answer never came.
        if (copy > 0 && LocalStorage.Instance.CachedUserProgress is { } here && progress.syncValue == here.progressData.syncValue && userData.onlineTime <= here.userData.onlineTime) return;

        List<string> latest = progress.SavedIn == "" ? [] : [progress.SavedIn];
        if (progress.SavedAs != CountAll()) latest.AddRange([NameNow, copy == 0 ? NameNow : $"{progress.syncValue} {copy}"]);
        moments.Append([.. progress.EarlierCopies.Select(Stretch), .. moments.Stretches, .. latest.Select(Stretch)]);
        progress.EarlierCopies.AddRange(latest);
        (progress.SavedAs, progress.SavedIn) = (CountAll(), latest[^1]);

        static KeyValuePair<string, int> Stretch(string name) => new(name, Unknown);
    }

    string NameNow => $"{progressData.syncValue} {CountAll()}";

    void NameForEarlierBuilds()
    {
        if (progressData.SavedAs != CountAll()) (progressData.SavedAs, progressData.SavedIn) = (CountAll(), NameNow);
    }

    void TakeNamesOf(SaveUserData other) => progressData.EarlierCopies =
        [.. other.progressData.EarlierCopies.Union(progressData.EarlierCopies).Union([other.progressData.SavedIn, progressData.SavedIn]).TakeLast(PlayedMoments.MostStretches)];
}

/// <inheritdoc cref="SaveUserData"/>
partial class ProgressData
{
    /// <summary>The save's name, and what the player had when it got that.</summary>
    public string SavedIn = "", SavedAs = "";

    /// <summary>The names of those from which it has come.</summary>
    [JsonPropertyName("EarlierSyncValues")] public List<string> EarlierCopies = [];
}
