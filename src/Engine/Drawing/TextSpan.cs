using System.Globalization;
using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>A stretch of text in one look. Without a colour it has that of its style.</summary>
readonly record struct TextSpan(string Text, float Size, FontWeight Weight, SKColor? Colour = null)
{
    /// <summary>
    /// Reads markup: &lt;color=#RRGGBBAA&gt; (without a value: the usual colour), &lt;b&gt; and &lt;size=30&gt;, each up to its closing
    /// tag or the end. What is no tag stays text.
    /// </summary>
    public static void Read(string text, TextStyle style, List<TextSpan> spans)
    {
        var looks = new Stack<(string Tag, TextSpan Before)>();
        var look = new TextSpan("", style.Size, style.Weight);
        int from = 0;
        for (int open = text.IndexOf('<'); open >= 0; open = text.IndexOf('<', open + 1))
        {
            int close = text.IndexOf('>', open);
            if (close < 0) break;
            var tag = text.AsSpan(open + 1, close - open - 1);
            int equals = tag.IndexOf('=');
            string name = (equals < 0 ? tag : tag[..equals]).ToString();
            var value = equals < 0 ? default : tag[(equals + 1)..].Trim('"');

            TextSpan? next = name switch
            {
                "color" => look with { Colour = SKColorOf(value) },
                "b" => look with { Weight = FontWeight.Black },
                "size" when float.TryParse(value, CultureInfo.InvariantCulture, out float size) && size is > 0 and < 1000 => look with { Size = size },
                "/color" or "/b" or "/size" => looks.TryPeek(out var last) && last.Tag == name[1..] ? looks.Pop().Before : look,
                _ => null,
            };
            if (next == null) continue;
            if (open > from) spans.Add(look with { Text = text[from..open] });
            if (name[0] != '/') looks.Push((name, look));
            look = next.Value;
            from = close + 1;
            open = close;
        }
        if (from < text.Length) spans.Add(look with { Text = text[from..] });
    }

    // Written RRGGBBAA, where the drawing library reads AARRGGBB.
    static SKColor? SKColorOf(ReadOnlySpan<char> value)
    {
        value = value.TrimStart('#');
        if (!uint.TryParse(value, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out uint number)) return null;
        return value.Length switch
        {
            6 => new SKColor(0xff000000 | number),
            8 => new SKColor(number << 24 | number >> 8),
            _ => null,
        };
    }
}
