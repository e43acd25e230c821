namespace Hopreel.Game.Social.Players;

/// <summary>
/// The rules for names of players and clans, and for descriptions of clans: only single spaces, and only between words; no "@" and no apostrophes.
/// </summary>
static class NameRules
{
    /// <summary>Separates the fields of chat messages, so names must not contain it.</summary>
    const char Separator = '@';

    /// <inheritdoc cref="TextField.ValidateCharacter"/>
    public static char? Check(string text, int place, char letter) =>
        letter switch
        {
            Separator or '\'' => null,
            ' ' when place == 0 || text[place - 1] == ' ' || (place < text.Length && text[place] == ' ') => null,
            _ => letter,
        };

    /// <summary>Corrects a text that was not checked while it was typed, or that has gaps where characters were deleted.</summary>
    public static string Correct(string text) =>
        string.Join(' ', text.Replace("'", "").Replace($"{Separator}", "").Split(' ', StringSplitOptions.RemoveEmptyEntries));
}
