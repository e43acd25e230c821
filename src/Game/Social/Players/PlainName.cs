namespace Hopreel.Game.Social.Players;

/// <summary>What names of players and clans keep to: blanks stand alone and between letters, and nothing in them means something to a chat.</summary>
static class PlainName
{
    /// <summary>Chats keep what is written between such signs.</summary>
    const char Separator = '@';

    /// <inheritdoc cref="TextField.Check"/>
    public static char? Check(string text, int place, char letter) => letter switch
    {
        Separator or '\'' => null,
        ' ' when place == 0 || text[place - 1] == ' ' || (place < text.Length && text[place] == ' ') => null,
        _ => letter,
    };

    /// <summary>For what went through no check, or is left when letters are taken out.</summary>
    public static string Fit(string text) =>
        string.Join(' ', text.Replace("'", "").Replace($"{Separator}", "").Split(' ', StringSplitOptions.RemoveEmptyEntries));
}
