namespace Hopreel.Server.Requests;

/// <summary>
/// Makes requests with the same key run one after the other. The key stands for a caller: one who sends a hundred requests at once gets all of them answered,
/// but those of others come in between. Needs no timer, unlike the library's rate limiter, which wakes up ten times a second even if nobody calls.
/// </summary>
sealed class RequestQueue
{
    readonly Lock gate = new();
    readonly Dictionary<string, Turn> lastTurns = [];

    /// <summary>Waits until all earlier turns with the same key have ended. This turn ends when the result is disposed.</summary>
    /// <param name="key">If it is "", there is nothing to wait for.</param>
    public async Task<IDisposable?> WaitForTurn(string key)
    {
        if (key == "")
            return null;
        var turn = new Turn(this, key);
        Turn? previous;
        lock (gate)
        {
            previous = lastTurns.GetValueOrDefault(key);
            lastTurns[key] = turn;
        }
        if (previous != null)
            await previous.Ended;
        return turn;
    }

    sealed class Turn(RequestQueue queue, string key) : IDisposable
    {
        readonly TaskCompletionSource end = new(TaskCreationOptions.RunContinuationsAsynchronously);

        public Task Ended => end.Task;

        public void Dispose()
        {
            lock (queue.gate)
            {
                if (queue.lastTurns[key] == this)
                    queue.lastTurns.Remove(key);
            }
            end.SetResult();
        }
    }
}
