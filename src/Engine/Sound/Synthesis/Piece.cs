namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>What is to be rendered, whether it was written as a short sound or as a score.</summary>
/// <param name="Loops">What rings on past the end is heard at the beginning.</param>
/// <param name="Volume">How loud it seems in the end, whoever plays: the renderer measures it.</param>
/// <param name="RoomSeconds">How long the room around it rings.</param>
sealed record Piece(float Seconds, bool Loops, float Volume, float RoomSeconds, IReadOnlyList<Line> Lines)
{
    public Manner Manner { get; init; }

    public int Frames => (int)MathF.Ceiling(Seconds * Clip.Rate / Limiter.Block) * Limiter.Block;
}

/// <summary>What one instrument plays.</summary>
/// <param name="Pan">From -1, left, to 1, right.</param>
/// <param name="Spread">How far low notes stand to the left and high ones to the right.</param>
/// <param name="Room">How much of it the room takes up.</param>
sealed record Line(Instrument Instrument, float Volume, float Pan, float Spread, float Room, IReadOnlyList<Note> Notes);
