namespace Hopreel.Common.Core.Save;

/// <summary>
/// Converts a list to a form that can be saved, and back. The elements may have different types with a common base, so each is stored with the name of its
/// type. Only the types in <paramref name="kinds"/> are ever created, even if a save names others. <see cref="Deserialize"/> leaves out elements of unknown
/// types; the caller must keep them for the next save.
/// </summary>
/// <param name="kinds">The possible types, each with its name in the save.</param>
public sealed class SerializationHelper<T>(params (string Name, Type Type)[] kinds)
    where T : class
{
    public List<JSONSerializedElement> Serialize(IEnumerable<T> list) => Convert(list, item => new JSONSerializedElement
        {
            typeInfo = new() { fullName = kinds.First(kind => kind.Type == item.GetType()).Name },
            JSONnodeData = FieldJson.Write<object>(item),
        });

    public bool Knows(JSONSerializedElement element) => kinds.Any(kind => kind.Name == element.typeInfo.fullName);

    public List<T> Deserialize(IEnumerable<JSONSerializedElement> list) => Convert(list.Where(Knows), element =>
        {
            var type = kinds.First(kind => kind.Name == element.typeInfo.fullName).Type;
            return (T)FieldJson.ReadWhatFits(element.JSONnodeData, type, wrong => App.Log.Warn($"left out of a stored {type.Name}: {wrong}"));
        });

    // An element that cannot be converted is left out, so that the others are not lost.
    static List<TTo> Convert<TFrom, TTo>(IEnumerable<TFrom> list, Func<TFrom, TTo> convert)
    {
        var converted = new List<TTo>();
        foreach (var item in list)
        {
            try
            {
                converted.Add(convert(item));
            }
            catch (Exception e)
            {
                App.Log.Error($"left out of the save: {item}", e);
            }
        }
        return converted;
    }
}

public record struct JSONSerializedElement
{
    public TypeSerializationInfo typeInfo;
    public string JSONnodeData;
}

public record struct TypeSerializationInfo
{
    public string fullName;
}
