using System.Globalization;
using System.Text;

namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>What a player has called himself or his clan: a line of plain text that keeps to its room, whatever he has typed.</summary>
public sealed class KitName : Label, IView<string>
{
    const int MostLetters = 40, MostAccents = 3, MostCharacters = 200;

    /// <summary>How far letters shrink so that all of it fits; what is longer ends with dots.</summary>
    const float SmallestFit = .5f;

    public KitName(float width, TextStyle? style = null) : base("", style ?? Styles.Body) =>
        (Width, Height, Align) = (width, Style.Size * 1.2f, Anchor.Left);

    public void Show(string name)
    {
        Text = Plain(name);
        float share = Width / SmallestFit / PreferredSize.X;
        if (share >= 1) return;
        var letters = new StringInfo(Text);
        Text = $"{letters.SubstringByTextElements(0, (int)(letters.LengthInTextElements * share))}…";
    }

    /// <summary>What others call a player. Who has no name goes by his tag, which the first login brings.</summary>
    public static string Called(string nick, string tag) => Plain(nick) is not "" and var name ? name : Language.Get("Player.Guest", tag == "" ? "" : $"#{tag}").Trim();

    /// <summary>The same for names within a text, and for other things that players write. Empty if there is nothing to see.</summary>
    public static string Plain(string name, int mostLetters = MostLetters)
    {
        var line = new StringBuilder();
        int letters = 0, accents = 0;
        bool isSeen = false;
        for (int i = 0, length; i < name.Length && letters < mostLetters && line.Length < MostCharacters; i += length)
        {
            Rune.DecodeFromUtf16(name.AsSpan(i), out var letter, out length);
            var kind = Rune.GetUnicodeCategory(letter);
            bool isAccent = kind is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark;
            accents = isAccent ? accents + 1 : kind == UnicodeCategory.Format ? accents : 0;
            // Heaps of accents would reach into other rows, and marks for the reading order would turn what stands around.
            if (accents > MostAccents || (kind == UnicodeCategory.Format && !JoinsLetters(letter))) continue;
            if (!isAccent && kind != UnicodeCategory.Format) letters++;
            isSeen |= !isAccent && kind is not (UnicodeCategory.Format or UnicodeCategory.Control) && !Rune.IsWhiteSpace(letter) && !IsBlank(letter);
            line.Append(kind is UnicodeCategory.Control or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator ? " " : letter.ToString());
        }
        return isSeen ? line.ToString().Trim() : "";
    }

    // Letters that fonts leave empty, such as the fillers of Korean.
    static bool IsBlank(Rune letter) => letter.Value is 0x115f or 0x1160 or 0x2800 or 0x3164 or 0xffa0;

    // Emoji of several, flags, and Persian need them.
    static bool JoinsLetters(Rune letter) => letter.Value is 0x200c or 0x200d or > 0xe0000;
}
