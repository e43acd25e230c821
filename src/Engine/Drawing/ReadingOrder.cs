using System.Globalization;
using System.Text;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// Finds out which letters of a text run from right to left. Implements the part of Unicode's bidirectional algorithm that names and messages need.
/// Each letter gets a level: even levels run from left to right, odd ones from right to left. A part with a higher level is embedded in the text around it.
/// </summary>
public static class ReadingOrder
{
    // Unicode's isolates. The text between these two has its own direction, and does not affect the text around it.
    const char Open = '\u2068', Close = '\u2069';

    // Real texts nest isolates less deeply. Without this limit, a name made of nothing but these marks would overflow the stack.
    const int DeepestLevel = 8;

    enum Way : byte { Either, Forward, Backward, Number }

    /// <summary>Inserts values into a text like <c>string.Format</c>. A name in Arabic or Hebrew does not change the order of the words around it.</summary>
    public static string Fill(string text, params ReadOnlySpan<object?> values)
    {
        var kept = values.ToArray();
        foreach (ref var value in kept.AsSpan())
            if (value is string name && RunsBackward(name)) value = Open + name + Close;
        return string.Format(CultureInfo.InvariantCulture, text, kept);
    }

    /// <summary>Returns the level of each character of a text.</summary>
    public static byte[] Levels(string text)
    {
        var levels = new byte[text.Length];
        if (!RunsBackward(text)) return levels;
        var ways = Ways(text);
        for (int from = 0, to; from < text.Length; from = to + 1)
        {
            to = text.IndexOf('\n', from);
            if (to < 0) to = text.Length;
            Order(text, ways, levels, from, to, around: -1);
        }
        return levels;
    }

    static bool RunsBackward(string text) => !Ascii.IsValid(text) && text.EnumerateRunes().Any(static letter => RunsBackward(letter.Value));

    // Hebrew, Arabic and related scripts.
    static bool RunsBackward(int letter) =>
        letter is >= 0x590 and < 0x900 or >= 0xfb1d and < 0xfe00 or >= 0xfe70 and < 0xff00 or >= 0x10800 and < 0x11000 or >= 0x1e800 and < 0x1f000;

    static Way[] Ways(string text)
    {
        var ways = new Way[text.Length];
        for (int i = 0; i < text.Length; i++)
        {
            Rune.DecodeFromUtf16(text.AsSpan(i), out var letter, out int units);
            var before = i > 0 ? ways[i - 1] : Way.Either;
            ways[i] = Rune.GetUnicodeCategory(letter) switch
            {
                UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark => before,
                UnicodeCategory.DecimalDigitNumber => Way.Number,
                // Separators within a number, as in 12.50 or 3:30.
                _ when before == Way.Number && letter.Value is '.' or ',' or ':' or '/' && i + 1 < text.Length && char.IsDigit(text[i + 1]) => Way.Number,
                _ when !Rune.IsLetter(letter) => Way.Either,
                _ => RunsBackward(letter.Value) ? Way.Backward : Way.Forward,
            };
            if (units == 2) ways[++i] = ways[i - 1];
        }
        return ways;
    }

    // Sets the levels of a part of the text. Its first letter decides in which direction the part as a whole runs.
    // 'around' is the level of the text around the part, -1 for none.
    static void Order(string text, Way[] ways, byte[] levels, int from, int to, int around)
    {
        var own = new List<int>();
        var inserted = new List<(int From, int To)>();
        for (int i = from; i < to; i++)
        {
            own.Add(i);
            if (text[i] != Open || around >= DeepestLevel) continue;
            int end = EndOf(text, i + 1, to);
            inserted.Add((i + 1, end));
            i = end - 1;
        }
        bool backward = own.Select(i => ways[i]).FirstOrDefault(static way => way is Way.Forward or Way.Backward) == Way.Backward;
        int level = around + 1;
        if (level % 2 == 1 != backward) level++;

        // Punctuation and spaces take the direction of the letters on both sides if these agree, and otherwise that of the whole part.
        // Numbers belong to the letters before them, but always run from left to right.
        bool letters = backward, before = backward;
        int open = 0;
        for (int i = 0; i <= own.Count; i++)
        {
            var way = i < own.Count ? ways[own[i]] : backward ? Way.Backward : Way.Forward;
            if (way == Way.Either) continue;
            if (way != Way.Number) letters = way == Way.Backward;
            while (open < i) levels[own[open++]] = LevelOf(before == letters ? letters : backward);
            if (i < own.Count) levels[own[open++]] = way == Way.Number && letters ? (byte)((level | 1) + 1) : LevelOf(letters);
            before = letters;
        }
        foreach (var part in inserted) Order(text, ways, levels, part.From, part.To, level);

        byte LevelOf(bool back) => (byte)(back == backward ? level : level + 1);
    }

    static int EndOf(string text, int from, int to)
    {
        for (int depth = 1; from < to; from++)
        {
            if (text[from] == Open) depth++;
            if (text[from] == Close && --depth == 0) break;
        }
        return from;
    }
}
