using System.Globalization;
using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>A part of a text with the same size, weight and colour. Null means that the value comes from the text's <see cref="TextStyle"/>.</summary>
readonly record struct TextSpan(string Text, float? Size = null, FontWeight? Weight = null, SKColor? Colour = null)
{
    /// <summary>
    /// Splits a text at its tags: &lt;color=#RRGGBBAA&gt; (without a value: the style's colour), &lt;b&gt; and &lt;size=30&gt;. Each applies up to its
    /// closing tag or the end of the text. Unknown tags are shown as text, and so are tags in inserted values.
    /// </summary>
    public static TextSpan[] SplitAtTags(FormattableString rich)
    {
        var (text, values) = (rich.Format, rich.GetArguments());
        var spans = new List<TextSpan>();
        var looks = new Stack<(string Tag, TextSpan Before)>();
        var look = new TextSpan("");
        int from = 0;
        for (int open = text.IndexOf('<'); open >= 0; open = text.IndexOf('<', open + 1))
        {
            int close = text.IndexOf('>', open);
            if (close < 0)
                break;
            var tag = text[(open + 1)..close].Split('=', 2);
            var (name, value) = (tag[0], tag.Length > 1 ? InsertValues(tag[1]).Trim('"') : "");
            TextSpan? next = name switch
            {
                "color" => look with { Colour = SKColorOf(value) },
                "b" => look with { Weight = FontWeight.Black },
                "size" when float.TryParse(value, CultureInfo.InvariantCulture, out float size) && size is > 0 and < 1000 => look with { Size = size },
                "/color" or "/b" or "/size" => looks.TryPeek(out var last) && last.Tag == name[1..] ? looks.Pop().Before : look,
                _ => null,
            };
            if (next == null)
                continue;
            Add(open);
            if (name[0] != '/')
                looks.Push((name, look));
            look = next.Value;
            from = close + 1;
            open = close;
        }
        Add(text.Length);
        return [.. spans];

        void Add(int to)
        {
            if (to > from)
                spans.Add(look with { Text = InsertValues(text[from..to]) });
        }

        string InsertValues(string part) => ReadingOrder.Format(part, values);
    }

    // Tags have RRGGBBAA, but Skia has AARRGGBB.
    static SKColor? SKColorOf(string value)
    {
        value = value.TrimStart('#');
        if (!uint.TryParse(value, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out uint number))
            return null;
        return value.Length switch
        {
            6 => new SKColor(0xff000000 | number),
            8 => new SKColor(number << 24 | number >> 8),
            _ => null,
        };
    }
}
