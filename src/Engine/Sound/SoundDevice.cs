using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Hopreel.Engine.Sound;

/// <summary>
/// The computer's sound output, which plays the mix of a mixer. If there is no sound output, the program continues in silence. While the window is
/// minimised or hidden, the output is closed, because an open one can keep the computer from going to sleep. It is opened and closed on another thread,
/// because both can block forever if the system's sound server hangs.
/// </summary>
public sealed unsafe class SoundDevice : IDisposable
{
    const int ChunkFrames = Limiter.BlockFrames * 4;

    static readonly TimeSpan exitTimeout = TimeSpan.FromSeconds(1);

    readonly Mixer mixer;
    readonly Action<string> log;
    readonly float[] chunk = new float[ChunkFrames * 2];
    GCHandle self;
    Task work;
    bool isWanted;

    // Used only by the other thread.
    Action? whenOpened;
    SDL_AudioStream* stream;

    // Why SDL's sound could not be initialised. Null if it could. Opening the output then fails too, but does not say why.
    string? initProblem;

    /// <param name="log">Logs why there is no sound. Called from any thread.</param>
    /// <param name="whenOpened">Called from any thread when the output has been opened for the first time.</param>
    public SoundDevice(Mixer mixer, Action<string> log, Action? whenOpened = null)
    {
        (this.mixer, this.log, this.whenOpened) = (mixer, log, whenOpened);
        self = GCHandle.Alloc(this);
        // Asks for buffers of about 10 ms. The system's default would delay every sound by 20 ms or more.
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "512"u8);
        SilenceAlsaErrors();
        // Initialises SDL's sound only once and keeps it until the program ends, because SDL uses it in SDL_PollEvent, on the game thread.
        work = Task.Run(() =>
        {
            if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
                initProblem = SDL_GetError();
        });
        OpenOrClose(true);
        App.VisibilityChanged += isVisible =>
        {
            if (isVisible)
                OpenOrClose(true);
        };
        App.Idling += () =>
        {
            if (mixer.IsSilent || !mixer.HasDevice)
                OpenOrClose(false);
        };
    }

    public void Dispose()
    {
        OpenOrClose(false);
        Enqueue(() =>
        {
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            self.Free();
        });
        work.Wait(exitTimeout);
    }

    void OpenOrClose(bool wanted)
    {
        if (wanted == isWanted)
            return;
        isWanted = wanted;
        Enqueue(wanted ? Open : Close);
    }

    // Runs the steps one after another.
    void Enqueue(Action step) => work = work.ContinueWith(_ => step(), TaskScheduler.Default);

    void Open()
    {
        var format = new SDL_AudioSpec
        {
            format = SDL_AUDIO_F32,
            channels = 2,
            freq = Clip.SampleRate,
        };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, GCHandle.ToIntPtr(self));
        if (stream == null)
        {
            log($"no sound: {initProblem ?? SDL_GetError()}");
            return;
        }
        mixer.HasDevice = true;
        SDL_ResumeAudioStreamDevice(stream);
        whenOpened?.Invoke();
        whenOpened = null;
    }

    void Close()
    {
        mixer.HasDevice = false;
        SDL_DestroyAudioStream(stream);
        stream = null;
    }

    // SDL calls this from its own thread whenever it needs more samples.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Feed(nint owner, SDL_AudioStream* stream, int bytesNeeded, int bytesInAll)
    {
        var device = (SoundDevice)GCHandle.FromIntPtr(owner).Target!;
        var chunk = device.chunk;
        fixed (float* start = chunk)
            for (; bytesNeeded > 0; bytesNeeded -= chunk.Length * sizeof(float))
            {
                device.mixer.Mix(chunk);
                SDL_PutAudioStreamData(stream, (nint)start, chunk.Length * sizeof(float));
            }
    }

    // Without a sound output, ALSA (Linux's sound library) prints a page of errors to the console. This replaces its error handler by an empty one.
    static void SilenceAlsaErrors()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libasound.so.2", out nint library))
            return;
        if (!NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out nint function))
            return;
        var setHandler = (delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<byte*, int, byte*, int, byte*, void>, int>)function;
        setHandler(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore(byte* file, int line, byte* function, int error, byte* format) { }
}
