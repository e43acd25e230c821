using Names = Hopreel.Game.Ui.Hud.UINotificationNames;

namespace Hopreel.Game.Ui.Hud;

/// <summary>
/// The counts behind the badges: a tree in which what is added to a node is added to all above it, so that a menu's icon
/// shows the sum of its entries.
/// </summary>
public sealed class UINotificationController
{
    static readonly PerRun<UINotificationController> instance = new(() => new());

    readonly List<UINotification> views = [];
    readonly List<Notifier> notifiers = [];

    public static UINotificationController Instance => instance.Value;

    /// <summary>Begins anew. Badges stay and go blank.</summary>
    public void Reset()
    {
        notifiers.Clear();
        UpdateNotifications();
    }

    public void AddNotificationObject(UINotification view)
    {
        if (!views.Contains(view)) views.Add(view);
        Show(view);
    }

    public void RemoveNotificationObject(UINotification view) => views.Remove(view);

    public void AddNotifier(Names name, int value, string specialID = "")
    {
        for (Notifier? at = FindOrBegin(name, specialID); at != null; at = at.Parent) at.Value += value;
        UpdateNotifications();
    }

    /// <summary>Clears a count, and takes it off those above.</summary>
    public void RemoveNotifier(Names name, string specialID = "")
    {
        if (Find(name, specialID) is not { } cleared) return;
        int value = cleared.Value;
        for (var at = cleared; at != null; at = at.Parent) at.Value = Math.Max(0, at.Value - value);
        cleared.Value = 0;
        UpdateNotifications();
    }

    public void SetNotifier(Names name, int value)
    {
        if ((Find(name, "")?.Value ?? 0) != value) AddNotifier(name, value - FindOrBegin(name, "").Value);
    }

    public void AddNPCIconNodeNotificationList(int npcID) =>
        notifiers.Add(new(FindOrBegin(Names.NPCIcon, ""), Names.NPCIconNode, npcID.ToString()));

    public void UpdateNotifications()
    {
        foreach (var view in views) Show(view);
    }

    void Show(UINotification view) => view.ShowCount(Find(view.NotificationName, view.SpecialID)?.Value ?? 0);

    Notifier FindOrBegin(Names name, string specialID)
    {
        if (Find(name, specialID) is { } known) return known;
        var begun = new Notifier(null, name, specialID);
        notifiers.Add(begun);
        return begun;
    }

    Notifier? Find(Names name, string specialID) => notifiers.Find(node => node.Name == name && node.SpecialID == specialID);

    sealed class Notifier(Notifier? parent, Names name, string specialID)
    {
        public readonly Notifier? Parent = parent;
        public readonly Names Name = name;
        public readonly string SpecialID = specialID;
        public int Value;
    }
}
