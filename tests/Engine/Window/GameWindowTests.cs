/*
 * Runs a GameWindow with the app of a Host and checks how it treats its size, its visibility and
 * text input. Each test first schedules its steps with App.After, App.Idling or a Sequence,
 * because window.Run returns only when the app quits. The steps change the window or push SDL
 * events, note what they find in local variables and quit, and the assertions follow.
 */
using Hopreel.Engine.Window;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Hopreel.Tests.Engine.Window;

/// <summary>Uses a window that no display shows, without a graphics card.</summary>
[Collection("SDL")]
public sealed unsafe class GameWindowTests : IDisposable
{
    readonly GameWindow window;
    readonly Host host = new();

    public GameWindowTests()
    {
        // The driver is chosen when video starts, so this has to come before the window is opened.
        // The override priority also beats a driver set in the environment.
        SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "dummy", SDL_HintPriority.SDL_HINT_OVERRIDE);
        window = GameWindow.Open("test", (270, 480), out string problem) ?? throw new InvalidOperationException(problem);
    }

    static SDL_Window* OpenWindow
    {
        get
        {
            // SDL allocates this array for the caller, and the using frees it. The first entry is
            // the tested window as long as no other is open.
            using var windows = SDL_GetWindows();
            return windows![0];
        }
    }

    public void Dispose()
    {
        host.Dispose();
        window.Dispose();
    }

    [Theory]
    [InlineData(SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED, SDL_EventType.SDL_EVENT_WINDOW_RESTORED)]
    [InlineData(SDL_EventType.SDL_EVENT_WINDOW_HIDDEN, SDL_EventType.SDL_EVENT_WINDOW_SHOWN)]
    public void The_game_stands_still_while_its_window_is_minimised_or_hidden_and_continues_afterwards(SDL_EventType leaving, SDL_EventType returning)
    {
        int idleCalls = 0,
            frame = 0,
            framesMeanwhile = 0;
        bool hasContinued = false;
        // Idling is raised while the game stands still. The first call notes the frame, the third
        // brings the window back, and the 50th quits so that a game that never continues fails the
        // test instead of hanging it.
        App.Idling += () =>
        {
            if (++idleCalls == 1)
                frame = App.Clock.Frame;
            framesMeanwhile = App.Clock.Frame - frame;
            if (idleCalls == 3)
                Push(returning);
            if (idleCalls == 50)
                Push(SDL_EventType.SDL_EVENT_QUIT);
        };
        App.After(.1f, () => Push(leaving));
        // Runs only if game time goes on after the pause. The idle calls must have come before it,
        // or the window never paused.
        App.After(.5f, () =>
        {
            hasContinued = idleCalls > 0;
            App.Quit();
        });
        window.Run(host.App);
        Assert.True(hasContinued);
        Assert.Equal(0, framesMeanwhile);
    }

    [Fact]
    public void A_window_that_only_gets_higher_is_drawn_down_to_its_lower_end()
    {
        byte brightness = 0;
        App.Root.Add(new WhiteArea());
        App.After(.1f, () => window.Resize(270, 600));
        // Row 530 lies below the old height of 480 but inside the picture, which ends at 540. It
        // is white only if the added part of the window is drawn.
        App.After(.3f, () =>
        {
            // The picture keeps its shape, so it now ends 60 pixels above the lower end.
            brightness = ReadRed(135, 530);
            App.Quit();
        });
        window.Run(host.App);
        Assert.Equal(255, brightness);
    }

    [Fact]
    public void The_size_that_the_player_gives_the_window_returns_at_the_next_start_even_after_full_screen()
    {
        bool wasFull = false;
        App.After(.1f, () => window.Resize(300, 600));
        App.After(.2f, () => Push(SDL_EventType.SDL_EVENT_KEY_DOWN, SDL_Keycode.SDLK_F11));
        App.After(.4f, () =>
        {
            wasFull = (SDL_GetWindowFlags(OpenWindow) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
            App.Quit();
        });
        window.Run(host.App);
        Assert.True(wasFull);
        // The window is still in full screen here, yet its Size must be the 300 x 600 from before.
        // No fixed size is given, so the previous one decides.
        using var next = GameWindow.Open("test", size: null, out _, previousSize: window.Size);
        Assert.Equal((300, 600), next!.Size);
    }

    [Fact]
    public void The_system_sends_typed_text_only_while_a_text_field_has_the_focus()
    {
        // On a busy computer, up to eight updates (0.13 seconds) run before the window reacts to a change of the focus.
        const float reaction = .2f;
        var states = new List<bool>();
        var field = App.Root.Add(new TextField("none", new()) { Width = 400, Height = 100 });
        // Notes the state before the focus, with it, and after the focused field was destroyed,
        // which must end text input as well.
        new Sequence().Call(Note).Call(field.Focus).Wait(reaction).Call(Note).Call(() => field.Destroy()).Wait(reaction).Call(Note).Call(App.Quit);
        window.Run(host.App);
        Assert.Equal([false, true, false], states);

        void Note() => states.Add(SDL_TextInputActive(OpenWindow));
    }

    static byte ReadRed(int x, int y)
    {
        byte red,
            other;
        // SDL writes four channels. Only red is needed, so the other three share one variable.
        SDL_ReadSurfacePixel(SDL_GetWindowSurface(OpenWindow), x, y, &red, &other, &other, &other);
        return red;
    }

    static void Push(SDL_EventType type, SDL_Keycode key = 0)
    {
        // The fields of SDL_Event overlap in memory. The nested initializer sets only the key
        // code, whereas assigning a whole new key event would wipe out the type.
        var sent = new SDL_Event { type = (uint)type, key = { key = key } };
        SDL_PushEvent(&sent);
    }

    sealed class WhiteArea : SceneObject
    {
        protected override void Draw(Painter painter) => painter.Canvas.DrawColor(SKColors.White);
    }
}
