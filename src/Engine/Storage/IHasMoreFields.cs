namespace Hopreel.Engine.Storage;

/// <summary>A record that others add to: <see cref="FieldJson"/> stores what they bring as if it were declared here.</summary>
public interface IHasMoreFields
{
    /// <summary>The same for every record of this type; each type once.</summary>
    IEnumerable<(string Name, Type Type)> MoreFields { get; }

    object this[Type type] { get; set; }
}
