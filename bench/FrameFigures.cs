using System.Diagnostics;
using Hopreel.Common.Core.State;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Windows;
using Hopreel.Game;
using SkiaSharp;

namespace Hopreel.Bench;

/// <summary>Measures the time and the memory that frames take.</summary>
static class FrameFigures
{
    const int Width = 540,
        Height = 960,
        Frames = 150;

    static readonly string[] WindowsToOpen =
    [
        "QuitGamePopup",
        "Settings",
        "AboutPopup",
        "DataRemovePopup",
        "ReceiveCurrencyPopup",
        "LostConnection",
        "AlertWindowPopup",
        "SlotMachinePopup",
        "BankShopPopup",
        "EndlessTreasurePopup",
        "LeaderboardPopup",
        "VintoPassPopup",
    ];

    public static IEnumerable<Figure> Measure()
    {
        yield return MeasureDrawing();
        yield return MeasureUpdate();
        yield return MeasureAllocation();
        foreach (var figure in MeasureIdleMap())
            yield return figure;
        yield return MeasureWindowOpening();
    }

    // Measures the map with its HUD, while the player does nothing.
    static IEnumerable<Figure> MeasureIdleMap()
    {
        using var host = new Host(HopreelGame.StartOnMap);
        host.Step(10);
        long before = GC.GetAllocatedBytesForCurrentThread();
        host.Step(Frames * App.FrameLength);
        double bytes = (GC.GetAllocatedBytesForCurrentThread() - before) / (double)Frames;
        yield return new(
            "update of the idle map and its HUD",
            Figure.Median(Enumerable.Range(0, Frames).Select(_ => Milliseconds(() => host.App.Step()))),
            "ms",
            1
        );
        yield return new("memory allocated by an update of the idle map and its HUD", bytes, "bytes", 1024);
    }

    // Compares drawing a frame with playing back its recorded drawing calls, which draws the same without the engine's own work.
    static Figure MeasureDrawing()
    {
        using var host = OpenSlotMachine();
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height));
        var canvas = surface.Canvas;
        using var recorder = new SKPictureRecorder();
        // Fills the bitmap cache. Otherwise, the recording would contain many drawing calls that later frames do not need.
        host.App.Draw(canvas, Width, Height);
        host.App.Draw(recorder.BeginRecording(new SKRect(0, 0, Width, Height)), Width, Height);
        using var bare = recorder.EndRecording();

        var ratios = new List<double>();
        for (int i = 0; i < Frames; i++)
        {
            double engine = Milliseconds(() => host.App.Draw(canvas, Width, Height));
            double alone = Milliseconds(() => canvas.DrawPicture(bare));
            ratios.Add(engine / alone);
        }
        return new("drawing the slot machine, relative to its bare drawing calls", Figure.Median(ratios), "times", 1.25);
    }

    static Figure MeasureUpdate()
    {
        using var host = new Host(() =>
        {
            for (int i = 0; i < 1000; i++)
                App.Root.Add(new Mover());
        });
        host.Step(1);
        return new(
            "update of 1000 components, 200 tweens and 200 routines",
            Figure.Median(Enumerable.Range(0, Frames).Select(_ => Milliseconds(() => host.App.Step()))),
            "ms",
            1
        );
    }

    static Figure MeasureAllocation()
    {
        using var host = OpenSlotMachine();
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height));
        var taken = new double[Frames];
        for (int i = 0; i < Frames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            host.App.Step();
            host.App.Draw(surface.Canvas, Width, Height);
            taken[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        // The median leaves out the frames that draw a picture from its file for the first time.
        return new("memory allocated by a frame that only animates", Figure.Median(taken), "bytes", 1024);
    }

    // Other work of the computer can only add time, so the best of three runs counts for each window.
    static Figure MeasureWindowOpening()
    {
        var runs = Enumerable.Range(0, 3).Select(_ => Hitches()).ToArray();
        var (name, hitch) = WindowsToOpen.Select((name, i) => (name, runs.Min(run => run[i]))).MaxBy(window => window.Item2);
        return new($"extra frame time when a window opens for the first time (slowest: {name})", hitch, "ms", 35);
    }

    // Returns the extra time of the first opening for each window: its longest frame, less the longest frame of the second opening. Drawing in memory is
    // equally slow both times. The game starts as for a player, with pictures drawn ahead.
    static double[] Hitches()
    {
        using var host = new Host(() => HopreelGame.Start(), settings: usual => usual with { DrawsInBackground = true });
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height));
        Terms.Accept();
        while (host.Find("Button.Play") == null)
            Frame();
        // The button's opening animation has to end first.
        host.Step(.5f).Tap("Button.Play");
        // Draws the map before it opens a window, because the first drawing of the map takes longer than that of any window.
        while (!UIGameWindow.IsMapVisible)
            Frame();
        host.Step(3);
        Frame();

        return [.. WindowsToOpen.Select(name => LongestFrame(name) - LongestFrame(name))];

        double LongestFrame(string name)
        {
            double longest = Milliseconds(() =>
            {
                UIMainController.Instance.LoadWindow(name)!.OpenWindow();
                Frame();
            });
            for (int i = 0; i < 40; i++)
                longest = Math.Max(longest, Milliseconds(Frame));
            UIMainController.Instance.GetWindow(name)!.HideWindowImmediately();
            return longest;
        }

        void Frame()
        {
            host.App.Step();
            host.App.Draw(surface.Canvas, Width, Height);
        }
    }

    static Host OpenSlotMachine()
    {
        var host = new Host(HopreelGame.StartOnMap);
        host.Step(1);
        UIMainController.Instance.LoadWindow("SlotMachinePopup")!.OpenWindow();
        host.Step(2);
        host.TakeScreenshot(Width, Height).Dispose();
        return host;
    }

    static double Milliseconds(Action work)
    {
        long start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    sealed class Mover : SceneObject
    {
        protected override void OnStart()
        {
            if (SiblingIndex >= 200)
                return;
            Run(Wander());
            this.ScaleTo(2, 1).Loop(backAndForth: true);
        }

        protected override void OnUpdate() => X += App.Clock.Delta;

        IEnumerator<Wait> Wander()
        {
            while (true)
            {
                yield return Wait.Seconds(.1f);
                Y += 1;
            }
        }
    }
}
