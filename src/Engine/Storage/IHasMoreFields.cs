namespace Hopreel.Engine.Storage;

/// <summary>A record to which other classes add fields. <see cref="FieldJson"/> stores the added fields as if the record itself declared them.</summary>
public interface IHasMoreFields
{
    /// <summary>The names and types of the added fields. They are the same for all records of this class, and each type occurs once.</summary>
    IEnumerable<(string Name, Type Type)> MoreFields { get; }

    object this[Type type] { get; set; }
}
