namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>A chord, read from its usual symbol, such as Am7. Root: 0 (C) to 11 (B). The other tones are in semitones above the root.</summary>
readonly record struct Chord(int Root, int Third, int Fifth, int Seventh)
{
    public static Chord Parse(string symbol)
    {
        ReadOnlySpan<char> kind = symbol;
        int root = Pitch.ReadNoteName(ref kind);
        var (third, fifth, seventh) = kind switch
        {
            "" => (4, 7, 12),
            "m" => (3, 7, 12),
            "6" => (4, 7, 9),
            "m6" => (3, 7, 9),
            "7" => (4, 7, 10),
            "maj7" => (4, 7, 11),
            "m7" => (3, 7, 10),
            "m7b5" => (3, 6, 10),
            "dim" => (3, 6, 9),
            "+" => (4, 8, 12),
            "sus" => (5, 7, 12),
            "7sus" => (5, 7, 10),
            "9" => (4, 14, 10),
            "add9" => (4, 7, 14),
            _ => throw new FormatException($"\"{symbol}\" is not a known chord"),
        };
        return new(root, third, fifth, seventh);
    }

    /// <summary>Returns the pitch of one of the chord's tones.</summary>
    /// <param name="number">
    /// 1 (the root), 3, 5 or 7. 8, 10, 12 and 14 are the same tones an octave higher. A minus sign means an octave lower: -5 is the low fifth.
    /// </param>
    /// <param name="near">
    /// A pitch. The tone is taken from the octave that is nearest to it, so that the tones of successive chords are close together.
    /// </param>
    /// <param name="onRoot">
    /// Whether the nearest octave is chosen for the root only, and the other tones lie above the root in order. Broken chords need this.
    /// </param>
    public int GetPitch(string number, int near, bool onRoot)
    {
        if (!int.TryParse(number, out int tone))
            throw new FormatException($"\"{number}\" is neither a note nor a chord's tone");
        int octave =
            tone > 7 ? 12
            : tone < 0 ? -12
            : 0;
        int above = (tone > 7 ? tone - 7 : Math.Abs(tone)) switch
        {
            1 => 0,
            3 => Third,
            5 => Fifth,
            7 => Seventh,
            _ => throw new FormatException($"a chord has no tone {number}"),
        };
        int pitch = Root + above,
            moved = onRoot ? Root : pitch;
        return pitch + (int)MathF.Round((near - moved) / 12f) * 12 + octave;
    }
}
