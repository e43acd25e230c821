namespace Hopreel.Phone;

/// <summary>The device that the game runs on, and the services that it offers. Tests and other platforms can replace each of them.</summary>
public static class Device
{
    static readonly PerRun<IDevice> current = new(() => new Computer());
    static readonly PerRun<INotifications?> notifications = new(() => null);
    static readonly PerRun<ISocialNetwork> socialNetwork = new(() => new GuestBook());
    static readonly PerRun<ISocialServicePlatform> gameServices = new(() => new LocalGameServices());

    /// <summary>Facts about the device and the build.</summary>
    public static IDevice Current
    {
        get => current.Value;
        set => current.Value = value;
    }

    /// <summary>Null if the game cannot show notifications on this system.</summary>
    public static INotifications? Notifications
    {
        get => notifications.Value;
        set => notifications.Value = value;
    }

    /// <inheritdoc cref="ISocialNetwork"/>
    public static ISocialNetwork SocialNetwork
    {
        get => socialNetwork.Value;
        set => socialNetwork.Value = value;
    }

    /// <inheritdoc cref="ISocialServicePlatform"/>
    public static ISocialServicePlatform GameServices
    {
        get => gameServices.Value;
        set => gameServices.Value = value;
    }
}
