using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map;
using Hopreel.Common.Ui.Map.Habits;
using Hopreel.Common.Ui.Map.Travel;

namespace Hopreel.Game.Guests;

/// <summary>Whom of the guests the player has met, and who comes by when.</summary>
public sealed class NPCController : SceneSingleton<NPCController>
{
    /// <summary>Seconds without any news before somebody comes: all that has to be told goes first.</summary>
    const float Calm = 4;

    /// <summary>Seconds until the first of a visit comes, and from one to the next.</summary>
    const float First = 40, Soonest = 130, Latest = 260;

    /// <summary>Seconds in which the player sees that he is back.</summary>
    const float Breath = .5f;

    Stroll? stroll;
    double nextAt;
    bool isGlad;

    /// <summary>Everybody's record: first those whom he has yet to meet, then who came least.</summary>
    public List<NPCData.NPCStats> npcStatList => Data.npcStatList;

    /// <summary>The guests whom he knows.</summary>
    public NPCConfigure[] NpcUnlockedList => [.. npcStatList.Where(stats => stats.Unlocked).Select(stats => GetNPCDefaultConfigureByID(stats.ID)).OfType<NPCConfigure>()];

    static NPCData Data => StorageController.Part<NPCData>();

    /// <summary>Who has moved in since the last save gets his record.</summary>
    public void RefreshNPCStatList()
    {
        foreach (var guest in NPCPresetSettings.Current.Values)
            if (GetNPCStatByID(guest.id) == null) AddNPCtoStatList(guest);
        Data.npcStatList = [.. npcStatList.OrderBy(stats => stats.Unlocked).ThenBy(stats => stats.Collected)];
    }

    public bool IsNPCUnlocked(int id) => GetNPCStatByID(id) is { Unlocked: true };

    public NPCData.NPCStats? GetNPCStatByID(int id) => npcStatList.Find(stats => stats.ID == id);

    /// <summary>Null for one who came with content that is gone.</summary>
    public NPCConfigure? GetNPCDefaultConfigureByID(int id) => NPCPresetSettings.Current.Values.FirstOrDefault(guest => guest.id == id);

    /// <summary>The player and a guest stand before each other.</summary>
    /// <returns>Whether it is the first time.</returns>
    public bool Meet(NPCConfigure guest)
    {
        var stats = GetNPCStatByID(guest.id) ?? AddNPCtoStatList(guest);
        bool isNew = !stats.Unlocked;
        stats.Unlocked = true;
        stats.Collected++;
        StorageController.Instance!.SaveAll();
        return isNew;
    }

    /// <summary>From now on guests come by.</summary>
    public void Welcome()
    {
        StopRoutines();
        nextAt = App.Clock.Now + First;
        Run(Receive());
        Run(JumpForJoy());
    }

    /// <summary>Something great has happened to the player. Whoever is on the map will jump for joy when he is back.</summary>
    /// <returns>One whom he knows, to be glad with him at once.</returns>
    public NPCConfigure? Rejoice()
    {
        isGlad = true;
        return Anybody();
    }

    IEnumerator<Wait> Receive()
    {
        while (true)
        {
            yield return Wait.Seconds(1);
            if (Next() == null) continue;
            yield return Wait.For(Run(UIGameWindow.WaitForCalm(Calm)));
            // By now he may be at another fair.
            if (Next() is not { } guest) continue;
            yield return Wait.For(App.Art.Preload(guest.Pictures));
            if (App.Scenes.Current?.GetBelow<Fairground>() is not { } fair) continue;
            stroll = fair.Add(new Stroll(guest));
            yield return Wait.Until(() => !stroll.Exists());
            nextAt = App.Clock.Now + App.Random.Range(Soonest, Latest);
        }
    }

    IEnumerator<Wait> JumpForJoy()
    {
        while (true)
        {
            yield return Wait.Until(() => isGlad && UIGameWindow.IsWatched);
            isGlad = false;
            yield return Wait.Seconds(Breath);
            foreach (var friend in App.Scenes.Current!.GetAllBelow<Lively>()) friend.Act();
            stroll.OrNull()?.Rejoice();
        }
    }

    // Who lives here says first who he is.
    NPCConfigure? Next()
    {
        var host = NPCPresetSettings.Current.GetValueOrDefault(AreaController.GetCurrentAreaData().Name);
        if (host != null && !IsNPCUnlocked(host.id) && GameController.Instance!.HighestLevel >= host.availableMatch3Level) return host;
        return App.Clock.Now >= nextAt ? Anybody() : null;
    }

    // Who came least is the likeliest.
    NPCConfigure? Anybody()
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
