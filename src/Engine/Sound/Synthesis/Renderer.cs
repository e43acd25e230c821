namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>Renders a piece to samples, on all processor cores.</summary>
static class Renderer
{
    // The loudness of a sound with volume 1, as measured by Loudness: -16 dB.
    const float TargetLoudness = .158f;

    // Seconds over which the end of a sound fades out, unless the sound loops.
    const float EndFade = .15f;

    // Number of levels of force. Equal notes of the same level share one rendered sound, which saves time.
    const int ForceLevels = 10;

    // Number of levels of force for instruments made of noise. They need more levels, because a few brush strokes sound mechanical if repeated.
    const int NoiseForceLevels = 40;

    /// <param name="samples">Receives the whole piece, with left and right alternating.</param>
    public static void Render(Piece piece, Span<short> samples)
    {
        var dry = new float[piece.Frames * 2];
        var reverbInput = new float[piece.Frames];
        foreach (var track in piece.Tracks)
            Mix(track, dry, reverbInput, piece.Loops);
        if (piece.Tracks.Any(track => track.ReverbSend > 0))
            AddReverb(dry, reverbInput, piece);
        float loudness = Loudness.Of(dry);
        Finish(dry, samples, loudness > 0 ? TargetLoudness * piece.Volume / loudness : 0, piece.Loops);
    }

    // Adds the notes of a track to the mix. Renders each different note only once, because instruments repeat the same few notes.
    static void Mix(Track track, float[] dry, float[] reverbInput, bool loops)
    {
        bool rings = track.Instrument.Layers.All(layer => layer.Rings);
        // Low notes are moved to the left and high notes to the right. Notes are low or high compared to the average of their own track,
        // because otherwise all high instruments would be on the right.
        float middle = track.Notes.Count == 0 ? 0 : (float)track.Notes.Average(note => note.Pitch);
        int forceLevels = track.Instrument.Layers[0] is NoiseLayer ? NoiseForceLevels : ForceLevels;
        (int, int, int) Kind(Note note) => (note.Pitch, rings ? 0 : (int)(note.Length * 250), (int)(note.Force * forceLevels));
        var sounds = track
            .Notes.DistinctBy(Kind)
            .AsParallel()
            .Select(note => (Kind: Kind(note), Sound: track.Instrument.Render(note.Pitch, note.Length, note.Force)))
            .ToDictionary(made => made.Kind, made => made.Sound);

        int frames = reverbInput.Length;
        InSections(frames, Clip.SampleRate, (from, to) =>
        {
            foreach (var note in track.Notes)
            {
                var sound = sounds[Kind(note)];
                int start = (int)(note.Start * Clip.SampleRate);
                float volume = track.Volume * track.Instrument.Volume * MathF.Pow(note.Force, 1.5f);
                float angle = (Math.Clamp(track.Pan + track.Spread * (note.Pitch - middle) / 30, -1, 1) + 1) * MathF.PI / 4;
                float left = volume * MathF.Cos(angle),
                    right = volume * MathF.Sin(angle),
                    reverb = volume * track.ReverbSend;
                // In a loop, notes that have not faded out at the end continue at the beginning.
                if (loops)
                    start -= (sound.Length / frames + 1) * frames;
                for (; start < to; start += frames)
                {
                    int first = Math.Max(from, start),
                        last = Math.Min(to, start + sound.Length);
                    for (int i = first; i < last; i++)
                    {
                        float sample = sound[i - start];
                        dry[i * 2] += sample * left;
                        dry[i * 2 + 1] += sample * right;
                        reverbInput[i] += sample * reverb;
                    }
                }
            }
        });
    }

    static void AddReverb(float[] dry, float[] reverbInput, Piece piece)
    {
        int frames = reverbInput.Length,
            before = (int)(piece.ReverbSeconds * 1.2f * Clip.SampleRate);
        InSections(frames, before * 4, (from, to) =>
        {
            // Sends the sound before this section through the reverb first, because its echo is still heard in the section.
            // In a loop, the end comes before the beginning.
            var reverb = new Reverb(piece.ReverbSeconds);
            for (int i = from - before; i < from; i++)
                if (i >= 0 || piece.Loops)
                    reverb.Next(reverbInput[(i % frames + frames) % frames]);
            for (int i = from; i < to; i++)
            {
                var (left, right) = reverb.Next(reverbInput[i]);
                dry[i * 2] += left;
                dry[i * 2 + 1] += right;
            }
        });
    }

    // Splits the piece into sections of time and fills them in parallel. Each sample is written by one thread only.
    static void InSections(int frames, int minLength, Action<int, int> fill)
    {
        int sectionLength = Math.Max(minLength, frames / Environment.ProcessorCount + 1);
        Parallel.For(0, (frames + sectionLength - 1) / sectionLength, part => fill(part * sectionLength, Math.Min(frames, (part + 1) * sectionLength)));
    }

    static void Finish(float[] sound, Span<short> samples, float volume, bool loops)
    {
        Filter left = new(32),
            right = new(32);
        var limiter = new Limiter();
        var block = new float[Limiter.BlockFrames * 2];
        if (loops)
            // Sends the last second of the loop through the filters and the limiter first, so that the end and the beginning fit together.
            for (int at = Math.Max(0, sound.Length - block.Length * Clip.SampleRate / Limiter.BlockFrames); at < sound.Length; at += block.Length)
                Next(at);
        Next(0);
        for (int at = 0; at < sound.Length; at += block.Length)
        {
            // Passes the next block to the limiter, which then returns the current one.
            Next((at + block.Length) % sound.Length);
            for (int i = 0; i < block.Length; i++)
                samples[at + i] = (short)MathF.Round(block[i] * short.MaxValue);
        }
        if (!loops)
            FadeEnd(samples);

        void Next(int at)
        {
            for (int i = 0; i < block.Length; i += 2)
            {
                block[i] = left.HighPass(sound[at + i]) * volume;
                block[i + 1] = right.HighPass(sound[at + i + 1]) * volume;
            }
            limiter.Process(block);
        }
    }

    static void FadeEnd(Span<short> samples)
    {
        int length = Math.Min(samples.Length, (int)(EndFade * Clip.SampleRate) * 2);
        for (int i = 0; i < length; i++)
            samples[samples.Length - 1 - i] = (short)(samples[samples.Length - 1 - i] * (i / (float)length));
    }
}
