namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>Pitches by name: C4 is middle C, F#3, Bb5.</summary>
static class Pitch
{
    public const float MiddleC = 261.626f;

    /// <summary>Semitones above the C of its octave: "C" is 0, "Bb" 10. Moves the text on behind the name.</summary>
    public static int ReadClass(ref ReadOnlySpan<char> text)
    {
        int at = text.IsEmpty ? -1 : "C D EF G A B".IndexOf(text[0]);
        if (at < 0 || text[0] == ' ') throw new FormatException($"\"{text}\" does not begin with a note from A to G");
        text = text[1..];
        int change = text is ['#', ..] ? 1 : text is ['b', ..] ? -1 : 0;
        if (change != 0) text = text[1..];
        return at + change;
    }

    public static int Parse(ReadOnlySpan<char> name)
    {
        var rest = name;
        int inOctave = ReadClass(ref rest);
        return int.TryParse(rest, out int octave) ? (octave + 1) * 12 + inOctave : throw new FormatException($"\"{name}\" is no note such as C4 or F#3");
    }

    public static float Hertz(int pitch) => 440 * MathF.Pow(2, (pitch - 69) / 12f);
}
