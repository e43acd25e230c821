namespace Hopreel.Server.Door;

/// <summary>
/// Runs the requests of each caller one after the other. A caller who sends a hundred at once gets all of them answered, but those of other callers come in
/// between. Needs no timer, unlike the library's rate limiter, which wakes up ten times a second even if nobody calls.
/// </summary>
sealed class Turns
{
    readonly Lock gate = new();
    readonly Dictionary<string, Task> last = [];

    /// <summary>Runs the work as soon as everything that the same caller has started before is done.</summary>
    public async Task<T> Take<T>(string caller, Func<Task<T>> work)
    {
        var own = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        Task before;
        lock (gate)
        {
            before = last.GetValueOrDefault(caller, Task.CompletedTask);
            last[caller] = own.Task;
        }
        await before;
        try { return await work(); }
        finally
        {
            lock (gate)
            {
                if (last[caller] == own.Task) last.Remove(caller);
            }
            own.SetResult();
        }
    }
}
