namespace Hopreel.Engine.Time;

/// <summary>All waiting routines of a run, in the order in which they were started.</summary>
sealed class RoutineSchedule
{
    readonly List<Routine> waiting = [];

    public void Add(Routine routine) => waiting.Add(routine);

    public void Step(bool endOfFrame)
    {
        // Those started during this pass have run their first step already; they wait for the next one.
        int count = waiting.Count;
        for (int i = 0; i < count; i++)
        {
            var routine = waiting[i];
            if (!routine.IsDone && routine.WaitsForEndOfFrame == endOfFrame && routine.IsReady()) routine.Step();
        }
        waiting.RemoveAll(static routine =>
        {
            if (routine.IsDone) routine.Owner.Forget(routine);
            return routine.IsDone;
        });
    }
}
