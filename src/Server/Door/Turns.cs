namespace Hopreel.Server.Door;

/// <summary>
/// Each caller does one thing at a time. Who asks for a hundred lists at once gets them all, but each after whoever else has come meanwhile.
/// Unlike the library's limiter, which looks round ten times a second, it rests while nobody calls.
/// </summary>
sealed class Turns
{
    readonly Lock gate = new();
    readonly Dictionary<string, Task> last = [];

    /// <summary>Does it when all is done that the same caller has begun before.</summary>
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
