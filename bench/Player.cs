using System.Diagnostics;
using System.Globalization;
using Hopreel.Common.Ui.Windows;
using Hopreel.Engine.Window;
using Hopreel.Game.Slot.View;

namespace Hopreel.Bench;

/// <summary>
/// Plays the real game in a child process and prints a line for each result: "shown" with the first frame, "ready" with the play button, then the
/// longest frame in milliseconds while the slot machine opens. With <c>goesOn</c>, it also spins, resizes the window, rests on the map and lets the
/// slot machine spin by itself. It then prints the memory in megabytes, and the processor use on the map and at the machine in percent.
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
        yield return Wait.Until(() => App.Root.Find("Scene") is { IsActiveInTree: true });
        // The scene is drawn after the updates of this frame.
        yield return Wait.Frame;
        Console.WriteLine("shown");
        yield return Wait.Until(() => App.Root.Find("SceneLoadingScreen")?.Find("Button.Play") is { IsActiveInTree: true });
        Console.WriteLine("ready");
        // The button's opening animation has to end first.
        yield return Wait.Seconds(.5f);
        Tap("Button.Play");
        yield return Wait.Seconds(3);

        longestFrame = 0;
        UIMainController.Open<UISlotMachinePopup>();
        yield return Wait.Seconds(1.5f);
        Print(longestFrame);
        if (goesOn)
            yield return Wait.For(Run(GoOn()));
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
        // Memory of what is no longer drawn is released only after a while.
        yield return Wait.Seconds(24);
        Print(Environment.WorkingSet / 1e6);

        yield return Wait.For(Run(PrintProcessorUse()));

        UIMainController.Open<UISlotMachinePopup>();
        yield return Wait.Seconds(2);
        var spin = PixelOf("Spin");
        App.Touches.Down(spin.X, spin.Y);
        yield return Wait.Seconds(1.5f);
        App.Touches.Up(spin.X, spin.Y);
        yield return Wait.For(Run(PrintProcessorUse()));
    }

    IEnumerator<Wait> PrintProcessorUse()
    {
        program.Refresh();
        var (before, start) = (program.TotalProcessorTime, Stopwatch.GetTimestamp());
        yield return Wait.Seconds(8);
        program.Refresh();
        Print((program.TotalProcessorTime - before) / Stopwatch.GetElapsedTime(start) * 100);
    }

    static void Tap(string name)
    {
        var pixel = PixelOf(name);
        App.Touches.Down(pixel.X, pixel.Y);
        App.Touches.Up(pixel.X, pixel.Y);
    }

    // Returns the pixel in the middle of an object. If there is no such object, returns a point outside the window.
    static Vector2 PixelOf(string name) => App.Root.Find(name) is { } target ? App.Screen.ToPixel(Host.Middle(target)) : -Vector2.One;

    static void Print(double figure) => Console.WriteLine(figure.ToString(CultureInfo.InvariantCulture));
}
