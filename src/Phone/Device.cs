namespace Hopreel.Phone;

public static class Device
{
    static readonly PerRun<IDevice> current = new(() => new Computer());
    static readonly PerRun<INotifications?> notifications = new(() => null);
    static readonly PerRun<ISocialNetwork> socialNetwork = new(() => new GuestBook());
    static readonly PerRun<ISocialServicePlatform> gameServices = new(() => new OwnServices());

    /// <summary>The one the game runs on.</summary>
    public static IDevice Current
    {
        get => current.Value;
        set => current.Value = value;
    }

    /// <summary>Null where the system has none.</summary>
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
