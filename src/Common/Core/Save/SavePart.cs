namespace Hopreel.Common.Core.Save;

/// <summary>Describes a feature's part of the save.</summary>
/// <param name="Name">The name of the part's field in the save.</param>
/// <param name="Create">Creates the part for a new player.</param>
public sealed record SavePart(string Name, Type Type, Func<BaseData> Create)
{
    /// <summary>The parts of all features. They do not change while the program runs, so that all saves have the same structure.</summary>
    public static SavePart[] All { get; internal set; } = [];

    public static SavePart Of<T>(string name)
        where T : BaseData, new() => new(name, typeof(T), () => new T());
}
