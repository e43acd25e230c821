namespace Hopreel.Tests;

/// <summary>
/// Chance plays: the player does anything at any moment, quits and comes back, or his game is killed. Each time it goes on with what the
/// last run has left, in another time zone.
/// </summary>
public abstract class RestlessTest : FolderTest
{
    protected readonly Story story = new();
    protected Random random = null!;
    protected GameHost host = null!;

    /// <summary>Where the running game keeps its files.</summary>
    protected string data = "";

    /// <summary>How long ago the first run began, which the next start has to know.</summary>
    protected TimeSpan passed;

    public override void Dispose()
    {
        host?.Dispose();
        base.Dispose();
    }

    /// <summary>The game begins. Whoever derives says with <see cref="StartOnMap"/> how.</summary>
    protected abstract void Start();

    protected void StartOnMap(Action? prepare = null, bool greets = false, params Feature[] features) => host = GameHost.StartOnMap(
        data, settings => settings with { Start = (settings.Start + passed).ToOffset(TimeSpan.FromHours(random.Next(-11, 12))), Seed = random.Next() }, prepare, greets, features);

    protected void Begin(int seed)
    {
        (random, data) = (new(seed), folder);
        Start();
    }

    protected void Restart()
    {
        story.Tell("restart");
        host.Close();
        End();
        Start();
    }

    /// <summary>What happened in the last frame may be lost.</summary>
    protected void Kill()
    {
        story.Tell("kill");
        data = LeftIn(data);
        End();
        Start();
    }

    protected void Sleep(TimeSpan time)
    {
        story.Tell($"{time} pass");
        passed += time;
        host.Skip(time).Step();
    }

    void End()
    {
        Assert.True(host.Errors.Count == 0, $"{string.Join('\n', host.Errors)}\n{story}");
        host.Dispose();
    }
}
