using System.Text.Json.Serialization;
using System.Text.RegularExpressions;

namespace Hopreel.Common.Core.Save;

/// <summary>All that is kept of a player: the save file's content, and what the game server stores. Parts of features that this build lacks stay in it.</summary>
public sealed class SaveUserData : SavedRecord, IHasMoreFields, IJsonOnDeserializing
{
    public ProgressData progressData = new();
    public UserData userData = new();

    readonly Dictionary<Type, BaseData> parts = SavePart.All.ToDictionary(part => part.Type, part => part.Create());

    IEnumerable<(string Name, Type Type)> IHasMoreFields.MoreFields => SavePart.All.Select(part => (part.Name, part.Type));

    object IHasMoreFields.this[Type type]
    {
        get => parts[type];
        set => parts[type] = (BaseData)value;
    }

    void IJsonOnDeserializing.OnDeserializing() => UnknownFields.CountAnew();

    /// <summary>The save of a new player.</summary>
    public static SaveUserData CreateInitial()
    {
        var save = new SaveUserData();
        save.userData.InitOrUpdateUserData();
        return save;
    }

    /// <summary>A feature's part.</summary>
    public T Part<T>() where T : BaseData => (T)parts[typeof(T)];

    public void Update()
    {
        ForEachPart(static part => part.Update());
        NotePlay();
    }

    /// <summary>Counts another moment of play if the player has something else than at the last one.</summary>
    public void NotePlay() => FindMoments().Note(WhatCounts());

    /// <summary>Has moments of what an earlier build has played, if such a one was the last to note something in this save.</summary>
    /// <param name="copy">The date of this save, if it is a copy on the server.</param>
    public void NoteEarlierBuild(long copy = 0)
    {
        var (progress, moments, has) = (progressData, FindMoments(), Count());
        if (progress.SavedAs == "") return;
        List<string> latest = [progress.SavedIn];
        if (has != progress.SavedAs) latest.Add(copy > 0 ? $"{progress.syncValue} {copy}" : $"{progress.syncValue} {has}");
        if (moments.Had != WhatCounts()) moments.AddCopies(progress.EarlierCopies, latest);
        (moments.Had, progress.SavedAs) = (WhatCounts(), "");
    }

    public void Apply() => ForEachPart(static part => part.Apply());

    // A save of an earlier build may have been played, and does not say so.
    PlayedMoments FindMoments()
    {
        var moments = progressData.Moments;
        if (moments.Had == "") moments.Had = new SaveUserData().WhatCounts();
        return moments;
    }

    // What changes as soon as somebody plays. He has nothing yet of the currencies that only a later build counts.
    string WhatCounts() => Regex.Replace(Count(), "( 0)+$", "");

    string Count()
    {
        // What is kept for a window of its own has come by itself, also to a game that was left on.
        var kept = progressData.PendingRewards.FindAll(static reward => reward.KeptFor != "");
        var owned = Enum.GetValues<SoftCurrencyType>().Select(type =>
            progressData.GetOwned(type) - kept.Where(reward => reward.Goods == Goods.Of(type)).Sum(static reward => (long)reward.Left));
        return string.Join(' ', [progressData.HighestLevel, progressData.Spin, progressData.Deeds - kept.Count, Part<IAPData>().transactions.Count, .. owned]);
    }

    // Progress first: the others may look at the level and the balances. A fault in one area must not cost the player the others.
    void ForEachPart(Action<BaseData> step)
    {
        foreach (var part in (BaseData[])[progressData, userData, .. parts.Values])
        {
            try { step(part); }
            catch (Exception e) { App.Log.Error(part.GetType().Name, e); }
        }
    }

    public override string ToString() => FieldJson.Write(this);
}
