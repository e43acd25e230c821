namespace Hopreel.Game.Ui.Hud;

/// <summary>A badge that shows one of the game's counts.</summary>
public sealed class UINotification(UINotificationNames name, string specialID = "") : Component
{
    public UINotificationNames NotificationName { get; } = name;

    /// <summary>Tells counts of the same name apart, such as one for each character.</summary>
    public string SpecialID { get; } = specialID;

    public void ShowCount(int count) => Object.GetBelow<Badge>(inactiveToo: true)?.ShowCount(count);

    protected override void OnEnable() => UINotificationController.Instance.AddNotificationObject(this);

    protected override void OnDisable() => UINotificationController.Instance.RemoveNotificationObject(this);
}
