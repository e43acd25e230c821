using System.Security.Cryptography;

namespace Hopreel.Server.Database;

/// <summary>
/// Creates the tags by which players and clans are known. People read them aloud, so they have no characters that are easily confused, such as 0 and O.
/// </summary>
static class Tags
{
    const string Letters = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ";

    public static string New(int length) => RandomNumberGenerator.GetString(Letters, length);
}
