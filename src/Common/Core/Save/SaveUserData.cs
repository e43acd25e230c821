using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// The whole save of a player, as stored in the save file and on the game server. Parts of features that this build does not have are kept.
/// </summary>
public sealed class SaveUserData : SavedRecord, IHasMoreFields, IJsonOnDeserializing, IJsonOnDeserialized, IJsonOnSerializing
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

    void IJsonOnDeserializing.OnDeserializing() => UnknownFields.ResetTotal();

    /// <summary>Creates the save of a new player.</summary>
    public static SaveUserData CreateInitial()
    {
        var save = new SaveUserData();
        save.userData.InitOrUpdateUserData();
        return save;
    }

    /// <summary>Returns a feature's part of the save.</summary>
    public T Part<T>()
        where T : BaseData => (T)parts[typeof(T)];

    public void Update() => ForEachPart(static part => part.Update());

    public void Apply() => ForEachPart(static part => part.Apply());

    /// <summary>Adds the latest changes to the history of this save, and returns the history.</summary>
    public PlayedMoments UpdateMoments()
    {
        var moments = progressData.Moments;
        // Compares with a new save if the history is missing or corrupt. The player's progress so far then counts as a moment.
        if (moments.Had == "" || (moments.Stretches.Count == 0 && progressData.Spin > 0))
            moments.Had = new SaveUserData().DescribeProgress();
        moments.CountIfChanged(DescribeProgress());
        return moments;
    }

    /// <summary>Marks what the player has now as counted already, so that the latest changes add no moment to the history.</summary>
    public void MarkAsCounted() => progressData.Moments.Had = DescribeProgress();

    /// <inheritdoc cref="PlayedMoments.TakePlaceOf"/>
    public void TakePlaceOf(SaveUserData other, bool isChosen = false) => UpdateMoments().TakePlaceOf(other.UpdateMoments(), isChosen);

    // Completes the history, so that the written save contains all moments.
    void IJsonOnSerializing.OnSerializing() => UpdateMoments();

    // Everything in a save was counted when it was written. If another build has written it, this build may describe it differently, for example because it
    // lacks a currency. That is not a new moment.
    void IJsonOnDeserialized.OnDeserialized()
    {
        if (progressData.Moments.Had != "")
            MarkAsCounted();
    }

    // Returns a text that changes whenever the player makes progress. Leaves out currencies with a balance of 0, because another build may not know them but
    // must return the same text for the same save.
    string DescribeProgress() =>
        string.Join(' ', [.. Played, .. Owned.Where(static owned => owned.Count != 0).Select(static owned => $"{owned.Type}:{owned.Count}")]);

    IEnumerable<object> Played => [progressData.HighestLevel, progressData.Spin, progressData.Deeds, Part<IAPData>().transactions.Count];

    IEnumerable<(SoftCurrencyType Type, int Count)> Owned =>
        Enum.GetValues<SoftCurrencyType>().Select(type => (type, progressData.GetCurrencyWithPending(type)));

    // Starts with the progress, because other parts may use the level and the balances. An exception in one part must not affect the others.
    void ForEachPart(Action<BaseData> step)
    {
        foreach (var part in (BaseData[])[progressData, userData, .. parts.Values])
        {
            try
            {
                step(part);
            }
            catch (Exception e)
            {
                App.Log.Error(part.GetType().Name, e);
            }
        }
    }

    public override string ToString() => FieldJson.Write(this);
}
