using System.Globalization;
using System.Text.Json;

namespace Hopreel.Server.World;

/// <summary>What the fair writes to everybody: a row of letters.json.</summary>
/// <param name="Day">Its month and day, after a year if it comes only then.</param>
/// <param name="Days">How long it lies in the post.</param>
sealed record FairLetter(string Id, string Writer, string Day, int Days, Gift[]? Gifts)
{
    static readonly ShippedFile<FairLetter[]> file = new("letters.json");

    /// <summary>None when the file cannot be read: a slip in it must keep nobody from his post.</summary>
    public static FairLetter[] All
    {
        get
        {
            try { return file.Content; }
            catch (Exception e) when (e is JsonException or IOException)
            {
                Console.Error.WriteLine($"letters.json cannot be read: {e.Message}");
                return [];
            }
        }
    }

    /// <summary>Which letter has that name, which says the year too. Its row may be gone by now.</summary>
    public static string IdOf(string name) => name[..Math.Max(name.LastIndexOf(' '), 0)];

    /// <summary>What it is called if it lies in the post on that day: each year another.</summary>
    public string? NameOn(DateTimeOffset time)
    {
        // It may lie there over the turn of the year.
        foreach (int year in (int[])[time.Year, time.Year - 1])
        {
            string date = Day.Length > "MM-dd".Length ? Day : $"{year}-{Day}";
            if (DateTime.TryParseExact(date, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var begin)
                && time.UtcDateTime >= begin && time.UtcDateTime < begin.AddDays(Days)) return $"{Id} {begin.Year}";
        }
        return null;
    }
}
