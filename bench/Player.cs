using System.Diagnostics;
using System.Globalization;
using Hopreel.Common.Ui.Windows;
using Hopreel.Engine.Window;
using Hopreel.Game.Slot.View;

namespace Hopreel.Bench;

/// <summary>
/// Tells when the first picture and the play button are there, and the longest frame while the machine opens. Who goes on,
/// plays, changes the window's size, rests on the map and lets the machine play by itself, and tells what memory and processor that took.
/// </summary>
sealed class Player(GameWindow window, bool goesOn) : SceneObject
{
    const int Spins = 6;

    static readonly (int Width, int Height)[] sizes = [(1080, 1920), (450, 800), (900, 1600), (540, 960)];

    readonly Process program = Process.GetCurrentProcess();
    long lastFrame;
    double longestFrame;

    protected override void OnStart() => Run(Play());

    protected override void OnUpdate()
    {
        longestFrame = Math.Max(longestFrame, Stopwatch.GetElapsedTime(lastFrame).TotalMilliseconds);
        lastFrame = Stopwatch.GetTimestamp();
    }

    IEnumerator<Wait> Play()
    {
        yield return Wait.Until(() => App.Root.Find("Scene") is { IsActive: true });
        // It is drawn after this frame's updates.
        yield return Wait.Frame;
        Console.WriteLine("shown");
        yield return Wait.Until(() => App.Root.Find("SceneLoadingScreen")?.Find("Button.Play") is { IsActive: true });
        Console.WriteLine("ready");
        // It pops out first.
        yield return Wait.Seconds(.5f);
        Tap("Button.Play");
        yield return Wait.Seconds(3);

        longestFrame = 0;
        UIMainController.Open<UISlotMachinePopup>();
        yield return Wait.Seconds(1.5f);
        Tell(longestFrame);
        if (goesOn) yield return Wait.For(Run(GoOn()));
        App.Quit();
    }

    IEnumerator<Wait> GoOn()
    {
        for (int i = 0; i < Spins; i++)
        {
            Tap("Spin");
            yield return Wait.Seconds(1.5f);
        }
        foreach (var (width, height) in sizes)
        {
            window.Resize(width, height);
            yield return Wait.Seconds(2);
        }
        UIMainController.Instance.CloseAllWindowByEscape();
        // What is not drawn any more stays for a while.
        yield return Wait.Seconds(24);
        Tell(Environment.WorkingSet / 1e6);

        yield return Wait.For(Run(TellProcessor()));

        UIMainController.Open<UISlotMachinePopup>();
        yield return Wait.Seconds(2);
        var spin = PixelOf("Spin");
        App.Touches.Down(spin.X, spin.Y);
        yield return Wait.Seconds(1.5f);
        App.Touches.Up(spin.X, spin.Y);
        yield return Wait.For(Run(TellProcessor()));
    }

    IEnumerator<Wait> TellProcessor()
    {
        program.Refresh();
        var (before, start) = (program.TotalProcessorTime, Stopwatch.GetTimestamp());
        yield return Wait.Seconds(8);
        program.Refresh();
        Tell((program.TotalProcessorTime - before) / Stopwatch.GetElapsedTime(start) * 100);
    }

    static void Tap(string name)
    {
        var pixel = PixelOf(name);
        App.Touches.Down(pixel.X, pixel.Y);
        App.Touches.Up(pixel.X, pixel.Y);
    }

    // Outside the window when it is not there.
    static Vector2 PixelOf(string name) => App.Root.Find(name) is { } target ? App.Screen.ToPixel(Host.Middle(target)) : -Vector2.One;

    static void Tell(double figure) => Console.WriteLine(figure.ToString(CultureInfo.InvariantCulture));
}
