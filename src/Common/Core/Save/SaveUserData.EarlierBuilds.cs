using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// Earlier builds know no <see cref="PlayedMoments"/>: they name each save in which the player has something else, and look whether another save has come
/// from one of that name. Such a build may still run on his second computer. Once none does, this file goes, with the calls that no longer compile.
/// </summary>
partial class SaveUserData
{
    /// <summary>Nobody knows how much he has played up to such a name.</summary>
    const int Unknown = 100;

    string CountAll() => string.Join(' ', [.. Played, .. Owned.Select(static owned => owned.Count)]);

    /// <summary>If an earlier build has written this save, each of its names is a stretch of play.</summary>
    /// <param name="copy">The date of the save, if it is the server's copy: whoever has sent it is told the date, and names it by that.</param>
    public void ReadEarlierBuild(long copy = 0)
    {
        var (progress, moments, had) = (progressData, progressData.Moments, progressData.Moments.Had);
        SkipMoment();
        if (moments.Had == had) return;
        if (copy > 0 && LocalStorage.Instance.CachedUserProgress is { } here && IsSentFrom(here))
        {
            moments.Stretches = new(here.progressData.Moments.Stretches);
            return;
        }
        string name = $"{progress.syncValue} {CountAll()}";
        string[] latest = progress.SavedAs == CountAll() ? [progress.SavedIn]
            : [progress.SavedIn, $"{progress.LastSaveDate}", name, copy > 0 ? $"{progress.syncValue} {copy}" : name];
        foreach (string earlier in progress.EarlierCopies) PlayedMoments.Add(moments.Left, StretchOf(earlier), Unknown);
        if (moments.Had != new SaveUserData().WhatCounts())
            foreach (string played in latest) PlayedMoments.Add(moments.Stretches, StretchOf(played), Unknown);
        progress.EarlierCopies.AddRange(latest);
        (progress.SavedAs, progress.SavedIn) = (CountAll(), latest[^1]);

        // A save may know what he had, or the date, though not by which of the computer's names.
        static string StretchOf(string name) => name[(name.IndexOf(' ') + 1)..];
    }

    // The answer never came, and this is no more than what is there.
    bool IsSentFrom(SaveUserData here) =>
        here.progressData.syncValue == progressData.syncValue && here.userData.onlineTime >= userData.onlineTime;

    void NameForEarlierBuilds()
    {
        var (stretch, moments) = progressData.Moments.Stretches.LastOrDefault();
        if (progressData.SavedAs != CountAll()) (progressData.SavedAs, progressData.SavedIn) = (CountAll(), $"{stretch}.{moments}");
    }

    void TakeNamesOf(SaveUserData other, bool isChosen)
    {
        var (progress, left) = (progressData, other.progressData);
        if (isChosen) progress.ChosenOver = left.LastSaveDate;
        progress.EarlierCopies = [.. left.EarlierCopies.Union(progress.EarlierCopies).Union([left.SavedIn, progress.SavedIn]).TakeLast(PlayedMoments.MostStretches)];
    }
}

/// <inheritdoc cref="SaveUserData"/>
partial class ProgressData
{
    /// <summary>The save's name, and what the player had when it got that.</summary>
    public string SavedIn = "", SavedAs = "";

    /// <summary>The server's date of the last copy that he has given up for it.</summary>
    public long ChosenOver;

    /// <summary>The names of those from which it has come.</summary>
    [JsonPropertyName("EarlierSyncValues")] public List<string> EarlierCopies = [];
}
