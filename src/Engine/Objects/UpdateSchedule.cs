namespace Hopreel.Engine.Objects;

/// <summary>Calls the update methods of all running components, in the order in which they were enabled.</summary>
sealed class UpdateSchedule
{
    readonly List<Component?> running = [];
    bool hasGaps;

    public void Add(Component component)
    {
        component.UpdateIndex = running.Count;
        running.Add(component);
    }

    public void Remove(Component component)
    {
        if (component.UpdateIndex < 0)
            return;
        running[component.UpdateIndex] = null;
        component.UpdateIndex = -1;
        hasGaps = true;
    }

    /// <summary>Updates all running components, including those that are enabled during this call.</summary>
    public void Update()
    {
        for (int i = 0; i < running.Count; i++)
            running[i]?.StartAndUpdate();
    }

    public void LateUpdate()
    {
        for (int i = 0; i < running.Count; i++)
            running[i]?.LateUpdate();
        if (hasGaps)
            CloseGaps();
    }

    void CloseGaps()
    {
        hasGaps = false;
        int kept = 0;
        for (int i = 0; i < running.Count; i++)
        {
            if (running[i] is not { } component)
                continue;
            component.UpdateIndex = kept;
            running[kept++] = component;
        }
        running.RemoveRange(kept, running.Count - kept);
    }
}
