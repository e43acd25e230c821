namespace Hopreel.Server.Requests;

/// <summary>
/// Makes the requests of each caller run one after the other. A caller who sends a hundred at once gets all of them answered, but those of other callers come
/// in between. Needs no timer, unlike the library's rate limiter, which wakes up ten times a second even if nobody calls.
/// </summary>
sealed class RequestQueue
{
    readonly Lock gate = new();
    readonly Dictionary<string, Turn> lastTurns = [];

    /// <summary>Waits until all earlier turns of the same caller have ended. This turn ends when the result is disposed.</summary>
    /// <param name="caller">"" for nobody: then, there is nothing to wait for.</param>
    public async Task<IDisposable?> WaitForTurn(string caller)
    {
        if (caller == "")
            return null;
        var turn = new Turn(this, caller);
        Turn? previous;
        lock (gate)
        {
            previous = lastTurns.GetValueOrDefault(caller);
            lastTurns[caller] = turn;
        }
        if (previous != null)
            await previous.Ended;
        return turn;
    }

    sealed class Turn(RequestQueue queue, string caller) : IDisposable
    {
        readonly TaskCompletionSource end = new(TaskCreationOptions.RunContinuationsAsynchronously);

        public Task Ended => end.Task;

        public void Dispose()
        {
            lock (queue.gate)
            {
                if (queue.lastTurns[caller] == this)
                    queue.lastTurns.Remove(caller);
            }
            end.SetResult();
        }
    }
}
