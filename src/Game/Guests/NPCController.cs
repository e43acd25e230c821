using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map;
using Hopreel.Common.Ui.Map.Habits;
using Hopreel.Common.Ui.Map.Travel;

namespace Hopreel.Game.Guests;

/// <summary>Keeps track of the guests whom the player has met, and decides which guest walks across the map and when.</summary>
public sealed class NPCController : SceneSingleton<NPCController>
{
    /// <summary>
    /// A guest comes only after this many seconds without windows, bubbles or other news, because everything that the player has to be told goes first.
    /// </summary>
    const float QuietSeconds = 4;

    /// <summary>Seconds from the player's arrival on the map until a guest whom they already know may come.</summary>
    const float FirstVisitDelay = 40;

    /// <summary>The shortest time between the visits of two guests whom the player already knows, in seconds.</summary>
    const float MinVisitInterval = 130;

    /// <summary>The longest time between the visits of two guests whom the player already knows, in seconds.</summary>
    const float MaxVisitInterval = 260;

    /// <summary>Seconds between the player's return to the map and the guests' celebration.</summary>
    const float ReturnDelay = .5f;

    GuestVisit? visit;
    double nextVisitAt;
    bool shouldCelebrate;

    /// <summary>A record for each guest. Loading a save sorts them: first the guests whom the player has not met, then those met least often.</summary>
    public List<NPCData.NPCStats> npcStatList => Data.npcStatList;

    /// <summary>The guests whom the player has met.</summary>
    public NPCConfigure[] NpcUnlockedList =>
        [.. npcStatList.Where(stats => stats.Unlocked).Select(stats => GetNPCDefaultConfigureByID(stats.ID)).OfType<NPCConfigure>()];

    static NPCData Data => StorageController.Part<NPCData>();

    /// <summary>Adds a record for each guest that is new in the settings, and sorts the list.</summary>
    public void RefreshNPCStatList()
    {
        foreach (var guest in NPCPresetSettings.Current.Values)
            if (GetNPCStatByID(guest.id) == null)
                AddNPCtoStatList(guest);
        Data.npcStatList = [.. npcStatList.OrderBy(stats => stats.Unlocked).ThenBy(stats => stats.Collected)];
    }

    public bool IsNPCUnlocked(int id) => GetNPCStatByID(id) is { Unlocked: true };

    public NPCData.NPCStats? GetNPCStatByID(int id) => npcStatList.Find(stats => stats.ID == id);

    /// <summary>Returns the settings of a guest, or null if they came with content that is no longer there.</summary>
    public NPCConfigure? GetNPCDefaultConfigureByID(int id) => NPCPresetSettings.Current.Values.FirstOrDefault(guest => guest.id == id);

    /// <summary>Notes that the player has met a guest.</summary>
    /// <returns>Whether it was the first time.</returns>
    public bool NoteMeeting(NPCConfigure guest)
    {
        var stats = GetNPCStatByID(guest.id) ?? AddNPCtoStatList(guest);
        bool isNew = !stats.Unlocked;
        stats.Unlocked = true;
        stats.Collected++;
        StorageController.Instance.SaveAll();
        return isNew;
    }

    /// <summary>Starts the visits of guests. Called when the player has come to the map.</summary>
    public void StartVisits()
    {
        StopRoutines();
        nextVisitAt = App.Clock.Now + FirstVisitDelay;
        Run(RunVisits());
        Run(RunCelebrations());
    }

    /// <summary>Called after a great event, such as a high win. The guests on the map will celebrate it when the player is back there.</summary>
    /// <returns>A random guest whom the player has met, so that the caller can show this guest celebrating at once. Null if there is none.</returns>
    public NPCConfigure? CelebrateOnMap()
    {
        shouldCelebrate = true;
        return GetRandomKnownGuest();
    }

    IEnumerator<Wait> RunVisits()
    {
        while (true)
        {
            yield return Wait.Seconds(1);
            if (GetNextGuest() == null)
                continue;
            yield return Wait.For(Run(UIGameWindow.WaitUntilMayOpenWindow(QuietSeconds)));
            // The player may have travelled to another fair while this was waiting.
            if (GetNextGuest() is not { } guest)
                continue;
            yield return Wait.For(App.Art.Preload(guest.Pictures));
            if (App.Scenes.Current?.GetInChildren<Fairground>() is not { } fair)
                continue;
            visit = fair.Add(new GuestVisit(guest));
            yield return Wait.Until(() => !visit.Exists());
            nextVisitAt = App.Clock.Now + App.Random.Range(MinVisitInterval, MaxVisitInterval);
        }
    }

    IEnumerator<Wait> RunCelebrations()
    {
        while (true)
        {
            yield return Wait.Until(() => shouldCelebrate && UIGameWindow.IsMapVisible);
            shouldCelebrate = false;
            yield return Wait.Seconds(ReturnDelay);
            foreach (var friend in App.Scenes.Current!.GetAllInChildren<FairCharacter>())
                friend.Act();
            visit.OrNull()?.Dance();
        }
    }

    // Returns the guest who comes next, or null if no guest may come now. If the
    // player has not met the guest of the current fair, this guest comes first.
    NPCConfigure? GetNextGuest()
    {
        var host = NPCPresetSettings.Current.GetValueOrDefault(AreaController.GetCurrentAreaData().Name);
        if (host != null && !IsNPCUnlocked(host.id) && GameController.Instance.HighestLevel >= host.availableMatch3Level)
            return host;
        return App.Clock.Now >= nextVisitAt ? GetRandomKnownGuest() : null;
    }

    // Returns a random guest whom the player has met. Those met least often are near the
    // beginning of the list, and the smaller of two random indices makes them more likely.
    NPCConfigure? GetRandomKnownGuest()
    {
        var known = NpcUnlockedList;
        return known.Length == 0 ? null : known[Math.Min(App.Random.Range(0, known.Length), App.Random.Range(0, known.Length))];
    }

    NPCData.NPCStats AddNPCtoStatList(NPCConfigure guest)
    {
        var stats = new NPCData.NPCStats { ID = guest.id, AvailableMatch3Level = guest.availableMatch3Level };
        npcStatList.Add(stats);
        return stats;
    }
}
