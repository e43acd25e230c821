using System.Globalization;
using System.Text;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// Tells which letters of a text run from right to left: the part of Unicode's rules that names and messages need.
/// Each letter has a level. Even ones run from left to right, odd ones back, and higher ones within what lies around them.
/// </summary>
public static class ReadingOrder
{
    // What stands between these keeps its own order and leaves the text around it alone.
    const char Open = '\u2068', Close = '\u2069';

    // Nobody writes deeper; a name made of nothing but these marks would end the game.
    const int DeepestLevel = 8;

    enum Way : byte { Either, Forward, Backward, Number }

    /// <summary>Puts values into a text. A name written from right to left does not turn the words around it.</summary>
    public static string Fill(string text, params ReadOnlySpan<object?> values)
    {
        var kept = values.ToArray();
        foreach (ref var value in kept.AsSpan())
            if (value is string name && RunsBackward(name)) value = Open + name + Close;
        return string.Format(CultureInfo.InvariantCulture, text, kept);
    }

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

    // Hebrew, Arabic and their relatives.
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
                // As in 12.50 or 3:30.
                _ when before == Way.Number && letter.Value is '.' or ',' or ':' or '/' && i + 1 < text.Length && char.IsDigit(text[i + 1]) => Way.Number,
                _ when !Rune.IsLetter(letter) => Way.Either,
                _ => RunsBackward(letter.Value) ? Way.Backward : Way.Forward,
            };
            if (units == 2) ways[++i] = ways[i - 1];
        }
        return ways;
    }

    // The first letter says which way the whole runs.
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

        // Marks and spaces go with the letters on both sides where those agree, and numbers with the letters before them.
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
