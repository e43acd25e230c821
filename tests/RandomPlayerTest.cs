namespace Hopreel.Tests;

/// <summary>
/// Base class for tests with a random player, who does anything at any moment, and whose game quits or crashes and is started again. Each
/// run continues with the data of the last one, in another time zone.
/// </summary>
public abstract class RandomPlayerTest : FolderTest
{
    protected readonly Story story = new();
    protected Random random = null!;
    protected GameHost host = null!;

    /// <summary>The data folder of the running game.</summary>
    protected string data = "";

    /// <summary>Total time skipped since the first run began. The clock of each new run is set ahead by it.</summary>
    protected TimeSpan passed;

    public override void Dispose()
    {
        host?.Dispose();
        base.Dispose();
    }

    /// <summary>Starts the game. Derived classes call <see cref="StartOnMap"/> with their settings.</summary>
    protected abstract void Start();

    protected void StartOnMap(Action? prepare = null, bool greets = false, params Feature[] features) =>
        host = GameHost.StartOnMap(
            data,
            settings => settings with { StartTime = (settings.StartTime + passed).ToOffset(TimeSpan.FromHours(random.Next(-11, 12))), Seed = random.Next() },
            prepare,
            greets,
            features
        );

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

    /// <summary>Simulates a crash and starts the game again. Changes made in the last frame may be lost.</summary>
    protected void Kill()
    {
        story.Tell("crash");
        data = CopyAfterKill(data);
        End();
        Start();
    }

    protected void Sleep(TimeSpan time)
    {
        story.Tell($"{time} passes");
        passed += time;
        host.Skip(time).Step();
    }

    void End()
    {
        Assert.True(host.Errors.Count == 0, $"{string.Join('\n', host.Errors)}\n{story}");
        host.Dispose();
    }
}
