namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>A tone as written in the text: its name, its start and length in steps, and its force (0 to 1).</summary>
readonly record struct WrittenTone(string Name, float Start, float Length, float Force);

/// <summary>
/// Reads music from text. Every word takes one step: <c>C5</c> is a note, <c>C4+E4+G4</c> a chord, <c>-</c> holds the notes before it,
/// <c>.</c> is a rest, and <c>[C5 D5 E5]</c> puts several words into one step. <c>!</c> after a note makes it strong, <c>?</c> soft.
/// <c>|</c> ends a bar, and <c>%</c> as a whole bar repeats the bar before.
/// </summary>
static class Notation
{
    const float Normal = .7f,
        Strong = .95f,
        Soft = .42f;

    /// <param name="stepsInBar">The number of steps that every bar must have. 0: the text has no bars.</param>
    /// <returns>The tones in order, and the number of steps.</returns>
    public static (List<WrittenTone> Tones, int Steps) Read(string text, int stepsInBar)
    {
        var tones = new List<WrittenTone>();
        string[] bars = text.Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries),
            last = [];
        float at = 0;
        for (int bar = 0; bar < bars.Length; bar++)
        {
            string[] words = bars[bar] == "%" ? last : SplitIntoWords(bars[bar]);
            float start = at;
            int next = 0;
            while (next < words.Length)
                ReadStep(words, ref next, ref at, 1, tones);
            if (stepsInBar > 0 && MathF.Abs(at - start - stepsInBar) > .01f)
                throw new FormatException($"bar {bar + 1} has {at - start} steps, not {stepsInBar}: {bars[bar]}");
            last = words;
        }
        return (tones, (int)MathF.Round(at));
    }

    static string[] SplitIntoWords(string bar) => bar.Replace("[", " [ ").Replace("]", " ] ").Split((char[])[' ', '\n'], StringSplitOptions.RemoveEmptyEntries);

    static void ReadStep(string[] words, ref int next, ref float at, float length, List<WrittenTone> tones)
    {
        string word = words[next++];
        if (word == "[")
        {
            int end = Array.IndexOf(words, "]", next);
            if (end <= next)
                throw new FormatException("a [ without its ]");
            float share = length / (end - next);
            while (next < end)
                ReadStep(words, ref next, ref at, share, tones);
            next++;
            return;
        }
        if (word == "-")
        {
            for (int i = tones.Count - 1; i >= 0 && tones[i].Start + tones[i].Length > at - .001f; i--)
                tones[i] = tones[i] with { Length = tones[i].Length + length };
        }
        else if (word != ".")
        {
            float force = word[^1] switch
            {
                '!' => Strong,
                '?' => Soft,
                _ => Normal,
            };
            foreach (string name in word.TrimEnd('!', '?').Split('+'))
                tones.Add(new(name, at, length, force));
        }
        at += length;
    }
}
