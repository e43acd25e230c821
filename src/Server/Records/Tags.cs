using System.Security.Cryptography;

namespace Hopreel.Server.Records;

/// <summary>By which players and clans are known. People read them aloud, so nothing in them sounds or looks like something else.</summary>
static class Tags
{
    const string Letters = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ";

    public static string New(int length) => RandomNumberGenerator.GetString(Letters, length);
}
