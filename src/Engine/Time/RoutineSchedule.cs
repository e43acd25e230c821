namespace Hopreel.Engine.Time;

/// <summary>All waiting routines of an app, in the order in which they were started.</summary>
sealed class RoutineSchedule
{
    readonly List<Routine> waiting = [];

    public void Add(Routine routine) => waiting.Add(routine);

    public void Step(bool endOfFrame)
    {
        // Routines started during this loop have already run up to their first wait. They are checked from the next call on.
        int count = waiting.Count;
        for (int i = 0; i < count; i++)
        {
            var routine = waiting[i];
            if (!routine.IsDone && routine.WaitsForEndOfFrame == endOfFrame && routine.IsReady())
                routine.Step();
        }
        waiting.RemoveAll(static routine =>
        {
            if (routine.IsDone)
                routine.Owner.RemoveRoutine(routine);
            return routine.IsDone;
        });
    }
}
