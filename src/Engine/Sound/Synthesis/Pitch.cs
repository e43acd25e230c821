namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>Converts names of notes, such as C4 (middle C), F#3 or Bb5, to pitches. A pitch is a number of semitones; middle C is 60.</summary>
static class Pitch
{
    public const float MiddleC = 261.626f;

    /// <summary>Reads a note without its octave and returns its semitones above C: "C" is 0, "Bb" 10. Removes the name from the text.</summary>
    public static int ReadNoteName(ref ReadOnlySpan<char> text)
    {
        int at = text.IsEmpty ? -1 : "C D EF G A B".IndexOf(text[0]);
        if (at < 0 || text[0] == ' ')
            throw new FormatException($"\"{text}\" does not begin with a note from A to G");
        text = text[1..];
        int change =
            text is ['#', ..] ? 1
            : text is ['b', ..] ? -1
            : 0;
        if (change != 0)
            text = text[1..];
        return at + change;
    }

    public static int Parse(ReadOnlySpan<char> name)
    {
        var rest = name;
        int inOctave = ReadNoteName(ref rest);
        return int.TryParse(rest, out int octave) ? (octave + 1) * 12 + inOctave : throw new FormatException($"\"{name}\" is not a note such as C4 or F#3");
    }

    public static float Hertz(int pitch) => 440 * MathF.Pow(2, (pitch - 69) / 12f);
}
