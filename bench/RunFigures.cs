using System.Diagnostics;
using System.Globalization;
using Hopreel.Common.Core.Content;
using Hopreel.Common.Core.State;
using Hopreel.Engine.Window;
using Hopreel.Game;
using Hopreel.Server;

namespace Hopreel.Bench;

/// <summary>Measures whole runs of the game, each in a process of its own. They need a display, which may be a virtual one.</summary>
static class RunFigures
{
    const string Start = "start",
        Play = "play";

    const int Starts = 3;

    public static IEnumerable<Figure> Measure()
    {
        string cache = Directory.CreateTempSubdirectory("hopreel-cache-").FullName;
        var first = Run(Start, cache);
        RenderSounds(cache);
        var played = Run(Play, cache);
        var later = Enumerable.Range(0, Starts).Select(_ => Run(Start, cache)).ToArray();
        // Closes the sounds in the cache, because Windows deletes no file that is mapped into memory.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Directory.Delete(cache, recursive: true);
        if (played.Printed is not [_, var memory, var resting, var playing])
        {
            Console.WriteLine("Whole runs were not measured, because there is no display. Use xvfb-run to create a virtual one.");
            yield break;
        }
        yield return new("first start ever, until the first frame", first.Shown, "s", 3);
        yield return new("later start, until the first frame", Figure.Median(later.Select(run => run.Shown)), "s", 1);
        yield return new("later start, until the play button", Figure.Median(later.Select(run => run.Ready)), "s", 1);
        // Other work of the computer can only add time, so the best of the runs counts.
        yield return new("longest frame while the slot machine opens for the first time", later.Min(run => run.Printed[0]), "ms", 33);
        // These limits are for a computer without a graphics card, such as a virtual display. With a card, the game takes more memory and less processor time.
        yield return new("memory after playing and three other window sizes", memory, "MB", 250);
        yield return new("processor use of the idle map, of one core", resting, "%", 35);
        yield return new("processor use while the slot machine spins by itself, of one core", playing, "%", 50);
    }

    /// <summary>Runs the game in the child process, and lets a <see cref="Player"/> play it.</summary>
    /// <param name="how">"start" ends after the slot machine has opened. "play" also plays, and measures memory and processor use.</param>
    public static int RunChild(string how, string cache)
    {
        CacheFolder.CompileAhead(cache);
        using var window = GameWindow.Open("Hopreel", (540, 960), out _);
        if (window == null)
            return 1;
        using var host = new Host(settings: usual => usual with { CacheFolder = cache, DrawsInBackground = true });
        using var sound = new SoundDevice(App.Mixer, App.Log.Info);
        if (how == Play)
            App.Sounds.Preload();
        RunningServer? server = null;
        HopreelGame.Start(
            () => (server = RunningServer.Start(Path.Combine(host.App.Settings.DataFolder, "server.db"))).Address,
            Bundles.Files(ResourceManager.GetGeneralSettings().MajorBundleVersionInt)
        );
        Terms.Accept();
        App.Root.Add(new Player(window, goesOn: how == Play) { KeepAcrossScenes = true });
        window.Run(host.App);
        server?.Dispose();
        return 0;
    }

    // Fills the cache with all sounds, as a player's first visit does.
    static void RenderSounds(string cache)
    {
        using var host = new Host(settings: usual => usual with { CacheFolder = cache });
        foreach (string name in App.Content.NamesIn("sounds", ".json").Concat(App.Content.NamesIn("music", ".json")))
            _ = App.Sounds.Load(name).Samples;
    }

    // Starts a child process. Returns the seconds until the first frame and until the play button, and the numbers that the child prints.
    static (double Shown, double Ready, double[] Printed) Run(string how, string cache)
    {
        long start = Stopwatch.GetTimestamp();
        using var child = Process.Start(
            new ProcessStartInfo(Environment.ProcessPath!, [how, cache])
            {
                RedirectStandardOutput = true,
                // Sounds are mixed, but not played.
                Environment = { ["SDL_AUDIO_DRIVER"] = "dummy" },
            }
        )!;
        child.StandardOutput.ReadLine();
        double shown = Stopwatch.GetElapsedTime(start).TotalSeconds;
        child.StandardOutput.ReadLine();
        double ready = Stopwatch.GetElapsedTime(start).TotalSeconds;
        string printed = child.StandardOutput.ReadToEnd();
        return (shown, ready, [.. printed.Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(line => double.Parse(line, CultureInfo.InvariantCulture))]);
    }
}
