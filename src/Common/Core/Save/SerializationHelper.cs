namespace Hopreel.Common.Core.Save;

/// <summary>
/// Stores a list of different kinds of one base: each element with the name of its kind. Only the kinds named here are
/// made again, whatever a save that came from elsewhere asks for. Whoever stores the list keeps the others as they are.
/// </summary>
public sealed class SerializationHelper<T>(params (string Name, Type Type)[] kinds) where T : class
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

    // One bad element must not cost the others.
    static List<TTo> Convert<TFrom, TTo>(IEnumerable<TFrom> list, Func<TFrom, TTo> convert)
    {
        var converted = new List<TTo>();
        foreach (var item in list)
        {
            try { converted.Add(convert(item)); }
            catch (Exception e) { App.Log.Error($"left out of the save: {item}", e); }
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
