using System.Globalization;
using System.Text;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// Finds out which letters of a text run from right to left. Implements the part of Unicode's bidirectional algorithm that names and messages need.
/// Each letter gets a level: even levels run from left to right, odd ones from right to left. A part with a higher level is embedded in the text around it.
/// </summary>
public static class ReadingOrder
{
    // Unicode's mark for the start of an isolate: a part of a text that has its own direction, and does not affect the text around it.
    const char IsolateStart = '\u2068';

    const char IsolateEnd = '\u2069';

    // The highest level at which isolates are still read. Real texts stay below it. Without a limit, a name full of isolate marks would overflow the stack.
    const int MaxLevel = 8;

    enum Direction : byte
    {
        Neutral,
        LeftToRight,
        RightToLeft,
        Number,
    }

    /// <summary>
    /// Inserts values into a text like <c>string.Format</c>. A name in Arabic or Hebrew does not change the order of the words around it. Texts are edited by
    /// hand, so one with a wrong placeholder is logged and returned as it is.
    /// </summary>
    public static string Format(string text, params ReadOnlySpan<object?> values)
    {
        var kept = values.ToArray();
        foreach (ref var value in kept.AsSpan())
            if (value is string name && IsRightToLeft(name))
                value = IsolateStart + name + IsolateEnd;
        try
        {
            return string.Format(CultureInfo.InvariantCulture, text, kept);
        }
        catch (FormatException e)
        {
            App.Log.Error($"the text \"{text}\" has a wrong placeholder: {e.Message}");
            return text;
        }
    }

    /// <summary>Returns the level of each character of a text.</summary>
    public static byte[] Levels(string text)
    {
        var levels = new byte[text.Length];
        if (!IsRightToLeft(text))
            return levels;
        var directions = GetDirections(text);
        for (int from = 0, to; from < text.Length; from = to + 1)
        {
            to = text.IndexOf('\n', from);
            if (to < 0)
                to = text.Length;
            SetLevels(text, directions, levels, from, to, around: -1);
        }
        return levels;
    }

    static bool IsRightToLeft(string text) => !Ascii.IsValid(text) && text.EnumerateRunes().Any(static letter => IsRightToLeft(letter.Value));

    // Hebrew, Arabic and related scripts.
    static bool IsRightToLeft(int letter) =>
        letter is >= 0x590 and < 0x900 or >= 0xfb1d and < 0xfe00 or >= 0xfe70 and < 0xff00 or >= 0x10800 and < 0x11000 or >= 0x1e800 and < 0x1f000;

    static Direction[] GetDirections(string text)
    {
        var directions = new Direction[text.Length];
        for (int i = 0; i < text.Length; i++)
        {
            Rune.DecodeFromUtf16(text.AsSpan(i), out var letter, out int units);
            var before = i > 0 ? directions[i - 1] : Direction.Neutral;
            directions[i] = Rune.GetUnicodeCategory(letter) switch
            {
                UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark => before,
                UnicodeCategory.DecimalDigitNumber => Direction.Number,
                // Separators within a number, as in 12.50 or 3:30.
                _ when before == Direction.Number && letter.Value is '.' or ',' or ':' or '/' && i + 1 < text.Length && char.IsDigit(text[i + 1]) =>
                    Direction.Number,
                _ when !Rune.IsLetter(letter) => Direction.Neutral,
                _ => IsRightToLeft(letter.Value) ? Direction.RightToLeft : Direction.LeftToRight,
            };
            if (units == 2)
                directions[++i] = directions[i - 1];
        }
        return directions;
    }

    // Sets the levels of a part of the text. Its first letter decides in which direction the part as a whole runs.
    // 'around' is the level of the text around the part, -1 for none.
    static void SetLevels(string text, Direction[] directions, byte[] levels, int from, int to, int around)
    {
        var own = new List<int>();
        var inserted = new List<(int From, int To)>();
        for (int i = from; i < to; i++)
        {
            own.Add(i);
            if (text[i] != IsolateStart || around >= MaxLevel)
                continue;
            int end = EndOf(text, i + 1, to);
            inserted.Add((i + 1, end));
            i = end - 1;
        }
        var ofFirstLetter = own.Select(i => directions[i]).FirstOrDefault(static direction => direction is Direction.LeftToRight or Direction.RightToLeft);
        bool runsLeft = ofFirstLetter == Direction.RightToLeft;
        int level = around + 1;
        if (level % 2 == 1 != runsLeft)
            level++;

        // Punctuation and spaces get the direction of the letters on both sides if these agree, and otherwise the direction of the whole part.
        // Numbers belong to the letters before them, but always run from left to right.
        bool lettersRunLeft = runsLeft,
            previousRanLeft = runsLeft;
        int open = 0;
        for (int i = 0; i <= own.Count; i++)
        {
            var direction =
                i < own.Count ? directions[own[i]]
                : runsLeft ? Direction.RightToLeft
                : Direction.LeftToRight;
            if (direction == Direction.Neutral)
                continue;
            if (direction != Direction.Number)
                lettersRunLeft = direction == Direction.RightToLeft;
            while (open < i)
                levels[own[open++]] = LevelOf(previousRanLeft == lettersRunLeft ? lettersRunLeft : runsLeft);
            if (i < own.Count)
                levels[own[open++]] = direction == Direction.Number && lettersRunLeft ? (byte)((level | 1) + 1) : LevelOf(lettersRunLeft);
            previousRanLeft = lettersRunLeft;
        }
        foreach (var part in inserted)
            SetLevels(text, directions, levels, part.From, part.To, level);

        byte LevelOf(bool left) => (byte)(left == runsLeft ? level : level + 1);
    }

    static int EndOf(string text, int from, int to)
    {
        for (int depth = 1; from < to; from++)
        {
            if (text[from] == IsolateStart)
                depth++;
            if (text[from] == IsolateEnd && --depth == 0)
                break;
        }
        return from;
    }
}
