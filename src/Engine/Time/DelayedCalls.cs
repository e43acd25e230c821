namespace Hopreel.Engine.Time;

/// <summary>Callbacks that are called after a delay in game time.</summary>
sealed class DelayedCalls
{
    readonly PriorityQueue<Action, (double Due, long Order)> waiting = new();
    long order;

    public void Add(float seconds, Action call) => waiting.Enqueue(call, (App.Clock.Now + Math.Max(seconds, 0), order++));

    public void Run()
    {
        // Calls that these callbacks add run in the next frame at the earliest.
        long firstAdded = order;
        while (waiting.TryPeek(out var call, out var when) && when.Due <= App.Clock.Now + 0.0005 && when.Order < firstAdded)
        {
            waiting.Dequeue();
            App.Current.CallSafely(call);
        }
    }
}
