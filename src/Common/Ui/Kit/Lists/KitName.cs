using System.Globalization;
using System.Text;

namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>Shows a name that a player has typed for themselves or their clan, as one line of plain text that never exceeds its width.</summary>
public sealed class KitName : Label, IView<string>
{
    /// <summary>Maximum number of letters and spaces in a name. Accents and the invisible characters that join letters are not counted.</summary>
    const int MaxLetters = 40;

    /// <summary>Maximum number of accents on one letter.</summary>
    const int MaxAccents = 3;

    /// <summary>A name is cut after this many UTF-16 characters, including accents and invisible characters.</summary>
    const int MaxCharacters = 200;

    /// <summary>The smallest scale to which a long name shrinks to fit its width. A name that is still too long is cut and ends with "…".</summary>
    const float MinFitScale = .5f;

    public KitName(float width, TextStyle? style = null)
        : base("", style ?? Styles.Body) => (Width, Height, Align) = (width, Style.Size * 1.2f, Anchor.Left);

    public void Show(string name)
    {
        Text = Sanitize(name);
        float share = Width / MinFitScale / PreferredSize.X;
        if (share >= 1)
            return;
        var letters = new StringInfo(Text);
        Text = $"{letters.SubstringByTextElements(0, (int)(letters.LengthInTextElements * share))}…";
    }

    /// <summary>
    /// Returns the name under which others see a player. If the player has not chosen a name, this is "Guest" followed by their tag. The tag is empty before
    /// the first login.
    /// </summary>
    public static string GetDisplayName(string nick, string tag) =>
        Sanitize(nick) is not "" and var name ? name : Language.Get("Player.Guest", tag == "" ? "" : $"#{tag}").Trim();

    /// <summary>
    /// Cleans a text that a player has typed. The result is one line of limited length, without characters that would disturb the text around it. Returns ""
    /// if no visible character is left.
    /// </summary>
    public static string Sanitize(string name, int maxLetters = MaxLetters)
    {
        var line = new StringBuilder();
        int letters = 0,
            accents = 0;
        bool isSeen = false;
        for (int i = 0, length; i < name.Length && letters < maxLetters && line.Length < MaxCharacters; i += length)
        {
            Rune.DecodeFromUtf16(name.AsSpan(i), out var letter, out length);
            var kind = Rune.GetUnicodeCategory(letter);
            bool isAccent = kind is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark;
            accents =
                isAccent ? accents + 1
                : kind == UnicodeCategory.Format ? accents
                : 0;
            // Many accents on one letter would reach into other rows, and marks for the reading direction would reorder the text around the name.
            if (accents > MaxAccents || (kind == UnicodeCategory.Format && !JoinsLetters(letter)))
                continue;
            if (!isAccent && kind != UnicodeCategory.Format)
                letters++;
            isSeen |= !isAccent && kind is not (UnicodeCategory.Format or UnicodeCategory.Control) && !Rune.IsWhiteSpace(letter) && !IsBlank(letter);
            line.Append(kind is UnicodeCategory.Control or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator ? " " : letter.ToString());
        }
        return isSeen ? line.ToString().Trim() : "";
    }

    // Letters that fonts draw as empty space, such as the filler characters of Korean.
    static bool IsBlank(Rune letter) => letter.Value is 0x115f or 0x1160 or 0x2800 or 0x3164 or 0xffa0;

    // Invisible characters that combined emoji, some flags and Persian need.
    static bool JoinsLetters(Rune letter) => letter.Value is 0x200c or 0x200d or > 0xe0000;
}
