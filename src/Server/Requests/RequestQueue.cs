namespace Hopreel.Server.Requests;

/// <summary>
/// Runs the requests of each caller one after the other. A caller who sends a hundred at once gets all of them answered, but those of other callers come in
/// between. Needs no timer, unlike the library's rate limiter, which wakes up ten times a second even if nobody calls.
/// </summary>
sealed class RequestQueue
{
    readonly Lock gate = new();
    readonly Dictionary<string, Task> lastTasks = [];

    /// <summary>Runs the work as soon as all earlier work of the same caller is done.</summary>
    public async Task<T> Run<T>(string caller, Func<Task<T>> work)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        Task previous;
        lock (gate)
        {
            previous = lastTasks.GetValueOrDefault(caller, Task.CompletedTask);
            lastTasks[caller] = done.Task;
        }
        await previous;
        try
        {
            return await work();
        }
        finally
        {
            lock (gate)
            {
                if (lastTasks[caller] == done.Task)
                    lastTasks.Remove(caller);
            }
            done.SetResult();
        }
    }
}
