namespace Hopreel.Phone;

public static class Device
{
    static readonly PerRun<IDevice> current = new(() => new Computer());

    /// <summary>The one the game runs on.</summary>
    public static IDevice Current
    {
        get => current.Value;
        set => current.Value = value;
    }
}
