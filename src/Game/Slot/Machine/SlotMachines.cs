using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.Machine;

/// <summary>
/// The slot machines that the player can choose from, by the names of their settings. Read from
/// content/settings/SlotMachines.json; content bundles may add more. Only the windows of the chosen machine are kept in memory.
/// </summary>
public sealed class SlotMachines : Dictionary<string, MachineChoice>
{
    /// <summary>Windows that are built for one machine and do not fit another. The first one is built in advance.</summary>
    static readonly string[] windows = ["SlotMachinePopup", "PayTablePopup"];

    public static SlotMachines Current => ResourceManager.GetNewestSettings<SlotMachines>();

    /// <summary>Names of the machines that the player may choose, the default machine first.</summary>
    public static string[] AvailableNames
    {
        get
        {
            int fairs = AreaController.OpenFairs.Count();
            var others = Current.Where(machine => machine.Key != SlotMachineSettings.DefaultName && machine.Value.opensAtFair <= fairs);
            return [SlotMachineSettings.DefaultName, .. others.Select(machine => machine.Key)];
        }
    }

    /// <summary>
    /// Name of the machine that the player has chosen. The default machine until the save has been read, or if the chosen one is not available.
    /// </summary>
    public static string ChosenName => StorageController.HasInstance && AvailableNames.Contains(Data.machine) ? Data.machine : SlotMachineSettings.DefaultName;

    public static SlotMachineSettings ChosenSettings => SlotMachineSettings.Of(ChosenName);

    /// <summary>
    /// Returns the key of a text that explains which symbols count. This is "KEY.AllRows" if the chosen
    /// machine counts symbols in several rows and this text exists. Otherwise it is the given key.
    /// </summary>
    public static string GetCountingTextKey(string key) => ChosenSettings.countedRows.Length > 1 && Language.Has($"{key}.AllRows") ? $"{key}.AllRows" : key;

    static SlotsDataLT Data => StorageController.Part<SlotsDataLT>();

    /// <summary>Returns the machine that becomes available when this many fairs are open to the player, or null if there is none.</summary>
    public static MachineChoice? FindMachineOpeningAt(int fair) => Current.Values.FirstOrDefault(machine => machine.opensAtFair == fair);

    public static void Choose(string machine)
    {
        var data = Data;
        if (machine == ChosenName)
            return;
        // Each machine keeps its own free spins and bet, because free spins are played at the machine that gave them, with the bet that won them.
        data.left[ChosenName] = new()
        {
            freeSpins = data.freeSpins,
            lines = data.selectedLines,
            lineBet = data.lineBet,
            day = data.day,
        };
        var savedBet = data.left.Remove(machine, out var left) ? left : new() { lines = int.MaxValue, lineBet = 1 };
        data.machine = machine;
        data.freeSpins = savedBet.freeSpins;
        data.selectedLines = savedBet.lines;
        data.lineBet = savedBet.lineBet;
        data.day = savedBet.day;
        StorageController.Instance.SaveAll();
        RebuildWindows();
    }

    /// <summary>
    /// Removes the windows of the previous machine. Builds the window of the chosen machine while the player is on the map, so that it opens without delay.
    /// </summary>
    public static void RebuildWindows()
    {
        foreach (string name in windows)
            if (UIMainController.Instance.GetWindow(name) is { } window)
                UIMainController.Instance.RemoveWindow(window);
        InvokeHelper.Invoke(BuildWindow());
    }

    static IEnumerator<Wait> BuildWindow()
    {
        yield return Wait.For(App.Art.Preload(ChosenSettings.Pictures));
        // Waits for the HUD, which may not exist yet after another save was loaded. A window built before the HUD would stay behind the HUD's popups for good.
        yield return Wait.Until(() => UIGameWindow.Instance.Exists());
        var window = UIMainController.Instance.LoadWindow(windows[0])!;
        App.Art.Preload(window.GetAllInChildren<Image>(includeInactive: true).Select(image => image.Picture?.Name).OfType<string>());
    }
}
