using SDL;
using static SDL.SDL3;

namespace Hopreel.Tests.Engine.Sound;

/// <summary>Uses the sound output of SDL that plays in real time, but cannot be heard.</summary>
[Collection("SDL")]
public sealed class SoundDeviceTests : IDisposable
{
    readonly Host host = new();
    readonly List<string> log = [];

    public SoundDeviceTests() => UseDriver("dummy");

    static void UseDriver(string name) => SDL_SetHintWithPriority(SDL_HINT_AUDIO_DRIVER, name, SDL_HintPriority.SDL_HINT_OVERRIDE);

    public void Dispose()
    {
        host.Dispose();
        // The output is closed on another thread, which must not disturb the next test.
        Assert.True(SpinWait.SpinUntil(() => SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) == 0, 60_000));
    }

    [Fact]
    public void The_sound_continues_after_the_window_was_minimised()
    {
        using var device = new SoundDevice(App.Mixer, log.Add);
        AssertPlays();
        host.Minimise();
        // Long enough for the sound to fade out and the output to be closed.
        for (int i = 0; i < 30; i++)
        {
            host.App.Idle();
            Thread.Sleep(10);
        }
        host.Restore();
        AssertPlays();
        Assert.Empty(log);
    }

    [Fact]
    public void Without_a_sound_output_the_log_says_why_and_sounds_still_end()
    {
        UseDriver("missing");
        using (new SoundDevice(App.Mixer, log.Add))
            Assert.True(SpinWait.SpinUntil(() => log.Count > 0, 60_000));
        Assert.Contains("missing", Assert.Single(log));
        var source = Play();
        host.Step(.2f);
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public async Task A_sound_server_that_hangs_does_not_keep_the_program_from_ending()
    {
        var answer = new ManualResetEventSlim();
        var opening = new ManualResetEventSlim();
        var device = new SoundDevice(App.Mixer, log.Add, whenOpened: () =>
        {
            opening.Set();
            answer.Wait();
        });
        Assert.True(opening.Wait(60_000));
        try
        {
            await Task.Run(device.Dispose).WaitAsync(TimeSpan.FromSeconds(30));
        }
        finally
        {
            answer.Set();
        }
    }

    // Waits until the output has played a sound to its end. The game's own frames do not move the sound forward.
    void AssertPlays()
    {
        var source = Play();
        Assert.True(SpinWait.SpinUntil(() => !source.IsPlaying, 30_000));
    }

    static AudioSource Play()
    {
        var source = new AudioSource(App.Mixer) { Clip = new("tone", new short[Clip.SampleRate / 5]) };
        source.Play();
        return source;
    }
}
