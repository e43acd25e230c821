using System.Globalization;

namespace Hopreel.Server.Simulation;

/// <summary>A letter from the fair (the game's map) to all players: a row of letters.json, which explains its fields.</summary>
/// <param name="Day">MM-dd, or yyyy-MM-dd if the letter is sent only once.</param>
/// <param name="Days">For how many days the letter is sent.</param>
sealed record FairLetter(string Id, string Writer, string Day, int Days, Gift[]? Gifts = null)
{
    static readonly JsonFile<FairLetter[]> file = new("letters.json");

    /// <summary>
    /// Returns all letters from letters.json. Returns none if there has been no valid version since the server started, because players must still get the
    /// rest of their mail.
    /// </summary>
    public static FairLetter[] All(Action<string> log)
    {
        try
        {
            return file.Read(log);
        }
        catch (Refusal)
        {
            return [];
        }
    }

    /// <summary>
    /// Returns the id from a letter's name, where the year follows it. Does not need the letter's row in letters.json, which may have been deleted.
    /// </summary>
    public static string IdOf(string name) => name[..Math.Max(name.LastIndexOf(' '), 0)];

    /// <summary>
    /// The letter's name if it is sent on that day, or null if it is not. The name contains the year, so that players get the letter again next year.
    /// </summary>
    public string? NameOn(DateTimeOffset time)
    {
        // Also looks at last year's date, because a letter that was first sent in December may still be sent in January.
        foreach (int year in (int[])[time.Year, time.Year - 1])
        {
            string date = Day.Length > "MM-dd".Length ? Day : $"{year}-{Day}";
            if (
                DateTime.TryParseExact(date, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var begin)
                && time.UtcDateTime >= begin
                && (time.UtcDateTime - begin).Days < Days
            )
                return $"{Id} {begin.Year}";
        }
        return null;
    }
}
