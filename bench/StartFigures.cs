using System.Diagnostics;
using System.Globalization;
using Hopreel.Engine.Window;
using Hopreel.Game;
using Hopreel.Game.Startup;

namespace Hopreel.Bench;

/// <summary>What a start of the whole program costs, in a window where there is a display, otherwise in memory.</summary>
static class StartFigures
{
    public const string ChildWord = "start";

    const int Starts = 3;

    public static IEnumerable<Figure> Measure()
    {
        string cache = Directory.CreateTempSubdirectory("hopreel-cache-").FullName;
        var first = Start(cache);
        var later = Enumerable.Range(0, Starts).Select(_ => Start(cache)).ToArray();
        Directory.Delete(cache, recursive: true);
        yield return new("the first start ever, up to the first picture", first.Seconds, "s", 3);
        yield return new("a later start, up to the first picture", Figure.Median(later.Select(start => start.Seconds)), "s", 1);
        yield return new("a later start, up to the play button", Figure.Median(later.Select(start => start.ReadySeconds)), "s", 3);
        yield return new("memory of the running program", Figure.Median(later.Select(start => start.Megabytes)), "MB", 250);
    }

    /// <summary>Shows the first scene, tells when it is there and how much memory it takes after a while, and ends.</summary>
    public static int RunChild(string cache)
    {
        using var window = GameWindow.Open("Hopreel", (540, 960), out _);
        using var host = new Host(settings: usual => usual with { CacheFolder = cache, DrawsAhead = true });
        HopreelGame.Start();
        UIAcceptTermsPopup.Accept();
        App.Root.Add(new Witness { KeepAcrossScenes = true });
        if (window != null) window.Run(host.App);
        else
            while (!host.App.HasQuit)
            {
                host.Step();
                host.Picture().Dispose();
            }
        return 0;
    }

    static (double Seconds, double ReadySeconds, double Megabytes) Start(string cache)
    {
        long start = Stopwatch.GetTimestamp();
        using var child = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, [ChildWord, cache]) { RedirectStandardOutput = true })!;
        child.StandardOutput.ReadLine();
        double seconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        child.StandardOutput.ReadLine();
        double readySeconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        double megabytes = double.Parse(child.StandardOutput.ReadLine()!, CultureInfo.InvariantCulture);
        child.WaitForExit();
        return (seconds, readySeconds, megabytes);
    }

    /// <summary>Tells when the fairground is shown, and the memory some time after the game is ready to be played.</summary>
    sealed class Witness : SceneObject
    {
        protected override void OnStart() => Run(Watch());

        static IEnumerator<Wait> Watch()
        {
            yield return Wait.Until(() => App.Root.Find("Scene") is { IsActive: true });
            // It is drawn after this frame's updates.
            yield return Wait.Frame;
            Console.WriteLine("shown");
            yield return Wait.Until(() => App.Root.Find("SceneLoadingScreen")?.Find("Button.Play") is { IsActive: true });
            Console.WriteLine("ready");
            yield return Wait.Seconds(1);
            Console.WriteLine((Environment.WorkingSet / 1e6).ToString(CultureInfo.InvariantCulture));
            App.Quit();
        }
    }
}
