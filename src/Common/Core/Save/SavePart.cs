namespace Hopreel.Common.Core.Save;

/// <summary>A feature's part of the save: its name there, and what a new player has.</summary>
public sealed record SavePart(string Name, Type Type, Func<BaseData> Create)
{
    /// <summary>Those of all features. They never change: all saves have the same shape.</summary>
    public static SavePart[] All { get; internal set; } = [];

    public static SavePart Of<T>(string name) where T : BaseData, new() => new(name, typeof(T), () => new T());
}
