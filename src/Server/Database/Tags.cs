using System.Security.Cryptography;

namespace Hopreel.Server.Database;

/// <summary>
/// Creates tags: short codes that identify players and clans. People read them aloud, so they contain no characters that are easily confused, such as 0 and O.
/// </summary>
static class Tags
{
    const string Letters = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ";

    public static string New(int length) => RandomNumberGenerator.GetString(Letters, length);
}
