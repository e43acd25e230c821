using System.Security.Cryptography;
using System.Text;

namespace Hopreel.Phone;

/// <summary>
/// The game's own accounts, which take the place of a social network. The player's id and token are derived from their name and magic word
/// (a password). So the same name and magic word identify the player on every computer, and no list of accounts is needed.
/// </summary>
sealed class GuestBook : ISocialNetwork
{
    /// <summary>Iterations of the key derivation (PBKDF2). Each attempt to guess a magic word takes about half a second, which slows attackers down.</summary>
    const int Iterations = 600_000;

    /// <summary>
    /// Only this many characters of a name identify the account. Names may be longer, but accounts whose names were cut at this length must still be found.
    /// </summary>
    const int IdentifyingLength = 16;

    const int IdSize = 8,
        TokenSize = 32;

    const string IdKey = "guest.id",
        TokenKey = "guest.token",
        NameKey = "guest.name";

    public SocialUser? User =>
        ProtectedStore.Get(IdKey) is { } id && ProtectedStore.Get(TokenKey) is { } token ? new(id, token, ProtectedStore.Get(NameKey) ?? "") : null;

    public string? FindUserId(string player) => ProtectedStore.GetFrom(player, IdKey);

    /// <summary>Always empty, because players cannot make friends in the guest book.</summary>
    public IReadOnlyList<string> Friends => [];

    public void FindAccount(string name, string magicWord, Action<SocialUser> whenDone) =>
        App.RunInBackground(
            () =>
                Rfc2898DeriveBytes.Pbkdf2(
                    Normalise(magicWord),
                    Encoding.UTF8.GetBytes(Normalise(Shorten(name))),
                    Iterations,
                    HashAlgorithmName.SHA256,
                    IdSize + TokenSize
                ),
            proof => whenDone(new($"{BitConverter.ToUInt64(proof) >> 1}", Convert.ToHexString(proof, IdSize, TokenSize), name.Trim()))
        );

    public void LogIn(SocialUser user)
    {
        ProtectedStore.Set(IdKey, user.Id);
        ProtectedStore.Set(TokenKey, user.Token);
        ProtectedStore.Set(NameKey, user.Name);
    }

    // Leaves out an emoji of which only the first half would remain.
    static string Shorten(string name) =>
        name.Length <= IdentifyingLength ? name : name[..(char.IsLowSurrogate(name[IdentifyingLength]) ? IdentifyingLength - 1 : IdentifyingLength)];

    // Removes differences in case and surrounding spaces, because players do not remember them.
    static string Normalise(string text) => text.Trim().ToUpperInvariant();
}
