using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.Machine;

/// <summary>
/// The machines among which the player chooses, by the names of their settings: content/settings/SlotMachines.json. That of a
/// bundle brings more of them. Only the one that he plays is in memory.
/// </summary>
public sealed class SlotMachines : Dictionary<string, MachineChoice>
{
    /// <summary>What is made for one machine and is wrong for another. The first is made ahead.</summary>
    static readonly string[] windows = ["SlotMachinePopup", "PayTablePopup"];

    public static SlotMachines Current => ResourceManager.GetNewestSettings<SlotMachines>();

    /// <summary>Those that he may play, the usual one first.</summary>
    public static string[] Open
    {
        get
        {
            int fairs = AreaController.Opened.Count();
            var others = Current.Where(machine => machine.Key != SlotMachineSettings.Usual && machine.Value.opensAtFair <= fairs);
            return [SlotMachineSettings.Usual, .. others.Select(machine => machine.Key)];
        }
    }

    /// <summary>The one that he chose last; before the save is read, the usual one.</summary>
    public static string Played => StorageController.HasInstance && Open.Contains(Data.machine) ? Data.machine : SlotMachineSettings.Usual;

    public static SlotMachineSettings PlayedSettings => SlotMachineSettings.Of(Played);

    /// <summary>The key of a text on what counts. "KEY.AllRows" says it for a machine where not only the middle row does.</summary>
    public static string TextOn(string key) => PlayedSettings.countedRows.Length > 1 && Language.Has($"{key}.AllRows") ? $"{key}.AllRows" : key;

    static SlotsDataLT Data => StorageController.Part<SlotsDataLT>();

    /// <summary>The machine that opens with a fair, the second being 2; null with most.</summary>
    public static MachineChoice? ComesWith(int fair) => Current.Values.FirstOrDefault(machine => machine.opensAtFair == fair);

    /// <summary>From now on this one stands in the booth.</summary>
    public static void Choose(string machine)
    {
        var data = Data;
        if (machine == Played) return;
        // Free spins wait at the machine that has given them, and are played there as they were won.
        data.left[Played] = new() { freeSpins = data.freeSpins, lines = data.selectedLines, lineBet = data.lineBet, day = data.day };
        var stake = data.left.Remove(machine, out var left) ? left : new() { lines = int.MaxValue, lineBet = 1 };
        (data.machine, data.freeSpins, data.selectedLines, data.lineBet, data.day) = (machine, stake.freeSpins, stake.lines, stake.lineBet, stake.day);
        StorageController.Instance!.SaveAll();
        PutUp();
    }

    /// <summary>Takes the one away that was played before. The other is made while the player looks at the map, so that it opens at once.</summary>
    public static void PutUp()
    {
        foreach (string name in windows)
            if (UIMainController.Instance.GetWindow(name) is { } window) UIMainController.Instance.RemoveWindow(window);
        InvokeHelper.Invoke(Make());
    }

    static IEnumerator<Wait> Make()
    {
        yield return Wait.For(App.Art.Preload(PlayedSettings.Pictures));
        // Another save may come before the HUD does, behind whose popups it would lie for ever.
        yield return Wait.Until(() => UIGameWindow.Instance.Exists());
        var window = UIMainController.Instance.LoadWindow(windows[0])!;
        App.Art.Preload(window.GetAllBelow<Image>(inactiveToo: true).Select(image => image.Picture?.Name).OfType<string>());
    }
}
