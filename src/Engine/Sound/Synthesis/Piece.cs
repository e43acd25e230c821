namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>Everything that the renderer needs to know about a sound, whether it was written as a <see cref="Recipe"/> or as a <see cref="Score"/>.</summary>
/// <param name="Loops">Whether the sound repeats. Notes that have not faded out at the end then continue at the beginning.</param>
/// <param name="Volume">How loud the finished sound should seem to the ear. The renderer measures the loudness and adjusts it to this value.</param>
/// <param name="ReverbSeconds">Length of the reverb in seconds.</param>
sealed record Piece(float Seconds, bool Loops, float Volume, float ReverbSeconds, IReadOnlyList<Track> Tracks)
{
    public Manner Manner { get; init; }

    public int Frames => (int)MathF.Ceiling(Seconds * Clip.SampleRate / Limiter.BlockFrames) * Limiter.BlockFrames;
}

/// <summary>The notes of one instrument, and how it is mixed.</summary>
/// <param name="Pan">Position from -1 (left) to 1 (right).</param>
/// <param name="Spread">How far low notes are moved to the left and high ones to the right.</param>
/// <param name="ReverbSend">How much of the sound goes into the reverb.</param>
sealed record Track(Instrument Instrument, float Volume, float Pan, float Spread, float ReverbSend, IReadOnlyList<Note> Notes);
