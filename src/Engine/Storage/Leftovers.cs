namespace Hopreel.Engine.Storage;

/// <summary>
/// What drawing pictures and making sounds for the first time leaves behind in memory. It is much more than their results take,
/// and nobody else would give it back to the system: the game itself needs hardly any new memory.
/// </summary>
static class Leftovers
{
    const long Much = 24 << 20;

    /// <summary>Stops the game for some milliseconds, but only if it pays. Any thread may call it.</summary>
    public static void SweepUp()
    {
        if (GC.GetTotalMemory(forceFullCollection: false) > Much) GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
    }
}
