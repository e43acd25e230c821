namespace Hopreel.Game.Core.Save;

/// <summary>Holds the one <see cref="Save.LocalStorage"/>, which there is before any scene.</summary>
public sealed class GlobalStorageController
{
    static readonly PerRun<GlobalStorageController> instance = new(() => new GlobalStorageController());

    public static GlobalStorageController Instance => instance.Value;

    public LocalStorage LocalStorage { get; } = new();
}
