using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>All that is kept of a player: the save file's content, and what the game server stores. Parts of features that this build lacks stay in it.</summary>
public sealed partial class SaveUserData : SavedRecord, IHasMoreFields, IJsonOnDeserializing, IJsonOnSerializing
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

    public void Update() => ForEachPart(static part => part.Update());

    public void Apply() => ForEachPart(static part => part.Apply());

    /// <summary>What was played on the way to this save, up to now.</summary>
    public PlayedMoments CountMoments()
    {
        var moments = progressData.Moments;
        // Somebody may have played who has noted nothing, or whose notes are damaged.
        if (moments.Had == "" || (moments.Stretches.Count == 0 && progressData.Spin > 0)) moments.Had = new SaveUserData().WhatCounts();
        moments.Note(WhatCounts());
        return moments;
    }

    /// <summary>What he has now does not count as another one.</summary>
    public void SkipMoment() => progressData.Moments.Had = WhatCounts();

    /// <inheritdoc cref="PlayedMoments.Replace"/>
    public void Replace(SaveUserData other, bool isChosen = false)
    {
        CountMoments().Replace(other.CountMoments(), isChosen);
        TakeNamesOf(other, isChosen);
    }

    // Whoever reads this finds all moments in it.
    void IJsonOnSerializing.OnSerializing()
    {
        CountMoments();
        NameForEarlierBuilds();
    }

    // What changes as soon as somebody plays. What he has nothing of may be unknown to another build.
    string WhatCounts() => string.Join(' ', [.. Played, .. Owned.Where(static owned => owned.Count != 0).Select(static owned => $"{owned.Type}:{owned.Count}")]);

    IEnumerable<object> Played => [progressData.HighestLevel, progressData.Spin, progressData.Deeds, Part<IAPData>().transactions.Count];

    IEnumerable<(SoftCurrencyType Type, int Count)> Owned => Enum.GetValues<SoftCurrencyType>().Select(type => (type, progressData.GetOwned(type)));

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
