using System.Text.Json;
using System.Text.Json.Serialization;

namespace Hopreel.Server.Simulation;

/// <summary>A letter from the fair (the game's map) to all players: a row of letters.json, which explains its fields.</summary>
/// <param name="Day">MM-dd, or yyyy-MM-dd if the letter is sent only once.</param>
/// <param name="Days">For how many days the letter is sent.</param>
sealed record FairLetter(string Id, string Writer, string Day, int Days, Gift[]? Gifts = null) : IJsonOnDeserialized
{
    static readonly JsonFile<FairLetter[]> file = new("letters.json");

    /// <summary>
    /// Returns all letters from letters.json. Returns none if there has been no valid version since the server started, because players must still get the
    /// rest of their mail.
    /// </summary>
    public static FairLetter[] All(Action<string> log) => file.ReadOr([], log);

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
            if (FirstDayIn(year) is { } first && DateOnly.FromDateTime(time.UtcDateTime).DayNumber - first.DayNumber is >= 0 and var passed && passed < Days)
                return $"{Id} {first.Year}";
        return null;
    }

    // Rejects a day that does not exist, so that the operator is told. Otherwise, the letter would never be sent. The year 2000 had a 29 February.
    void IJsonOnDeserialized.OnDeserialized()
    {
        if (FirstDayIn(2000) == null)
            throw new JsonException($"The letter {Id} has no valid day: {Day}");
    }

    DateOnly? FirstDayIn(int year) => DateOnly.TryParseExact(Day.Length > "MM-dd".Length ? Day : $"{year}-{Day}", "yyyy-MM-dd", out var first) ? first : null;
}
