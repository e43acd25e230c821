using System.Diagnostics;
using System.Globalization;
using Hopreel.Common.Core.Content;
using Hopreel.Common.Core.State;
using Hopreel.Engine.Window;
using Hopreel.Game;
using Hopreel.Server;

namespace Hopreel.Bench;

/// <summary>What whole runs of the program cost, each in a process of its own. They need a display; one in memory will do.</summary>
static class RunFigures
{
    const string Start = "start", Play = "play";

    const int Starts = 3;

    public static IEnumerable<Figure> Measure()
    {
        string cache = Directory.CreateTempSubdirectory("hopreel-cache-").FullName;
        var first = Run(Start, cache);
        MakeSounds(cache);
        var played = Run(Play, cache);
        var later = Enumerable.Range(0, Starts).Select(_ => Run(Start, cache)).ToArray();
        Directory.Delete(cache, recursive: true);
        if (played.Told is not [_, var memory, var resting, var playing])
        {
            Console.WriteLine("Whole runs are not measured: there is no display. xvfb-run makes one.");
            yield break;
        }
        yield return new("the first start ever, up to the first picture", first.Shown, "s", 3);
        yield return new("a later start, up to the first picture", Figure.Median(later.Select(run => run.Shown)), "s", 1);
        yield return new("a later start, up to the play button", Figure.Median(later.Select(run => run.Ready)), "s", 1);
        // Whatever else the computer does only adds.
        yield return new("the longest frame while the machine opens for the first time", later.Min(run => run.Told[0]), "ms", 33);
        // These are the bars for computers without a graphics card, as a display in memory is one. With a card there is more memory and less work.
        yield return new("memory after play and three other window sizes", memory, "MB", 250);
        yield return new("the processor while the map rests, of one core", resting, "%", 35);
        yield return new("the processor while the machine plays by itself", playing, "%", 50);
    }

    /// <summary>Runs the program, as far as it is told.</summary>
    public static int RunChild(string how, string cache)
    {
        CacheFolder.CompileAhead(cache);
        using var window = GameWindow.Open("Hopreel", (540, 960), out _);
        if (window == null) return 1;
        using var host = new Host(settings: usual => usual with { CacheFolder = cache, DrawsAhead = true });
        using var sound = new SoundDevice(App.Mixer, App.Log.Info);
        if (how == Play) App.Sounds.Preload();
        RunningServer? server = null;
        HopreelGame.Start(() => (server = RunningServer.Start(Path.Combine(host.App.Settings.DataFolder, "server.db"))).Address,
            Bundles.Files(ResourceManager.GetGeneralSettings().MajorBundleVersionInt));
        Terms.Accept();
        App.Root.Add(new Player(window, goesOn: how == Play) { KeepAcrossScenes = true });
        window.Run(host.App);
        server?.Dispose();
        return 0;
    }

    // As they are after the first visit.
    static void MakeSounds(string cache)
    {
        using var host = new Host(settings: usual => usual with { CacheFolder = cache });
        foreach (string name in App.Content.NamesIn("sounds", ".json").Concat(App.Content.NamesIn("music", ".json"))) _ = App.Sounds.Load(name).Samples;
    }

    // Seconds until the first picture and the play button, and what the player tells.
    static (double Shown, double Ready, double[] Told) Run(string how, string cache)
    {
        long start = Stopwatch.GetTimestamp();
        using var child = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, [how, cache])
        {
            RedirectStandardOutput = true,
            // Sounds are mixed, and go nowhere.
            Environment = { ["SDL_AUDIO_DRIVER"] = "dummy" },
        })!;
        child.StandardOutput.ReadLine();
        double shown = Stopwatch.GetElapsedTime(start).TotalSeconds;
        child.StandardOutput.ReadLine();
        double ready = Stopwatch.GetElapsedTime(start).TotalSeconds;
        string told = child.StandardOutput.ReadToEnd();
        return (shown, ready, [.. told.Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(line => double.Parse(line, CultureInfo.InvariantCulture))]);
    }
}
