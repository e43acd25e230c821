namespace Hopreel.Game.Core.Save;

/// <summary>A feature's part of the save: its name there, and what a new player has.</summary>
public sealed record SavePart(string Name, Type Type, Func<BaseData> Create)
{
    static readonly PerRun<SavePart[]> all = new(() => []);

    /// <summary>Those of all features, handed over at the start.</summary>
    public static SavePart[] All
    {
        get => all.Value;
        set => all.Value = value;
    }

    public static SavePart Of<T>(string name) where T : BaseData, new() => new(name, typeof(T), () => new T());
}
