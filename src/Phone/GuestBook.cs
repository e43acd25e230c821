using System.Security.Cryptography;
using System.Text;

namespace Hopreel.Phone;

/// <summary>
/// Stands in for a social network. Who writes the same name and the same magic word is the same person on every computer: all that
/// proves him is made of these two, so nobody keeps a list of people.
/// </summary>
sealed class GuestBook : ISocialNetwork
{
    /// <summary>About half a second: who tries out words gets nowhere.</summary>
    const int Rounds = 600_000;

    const int IdSize = 8, TokenSize = 32;

    const string IdKey = "guest.id", TokenKey = "guest.token", NameKey = "guest.name";

    public SocialUser? User => ProtectedStore.Get(IdKey) is { } id && ProtectedStore.Get(TokenKey) is { } token
        ? new(id, token, ProtectedStore.Get(NameKey) ?? "")
        : null;

    /// <summary>A book does not say who knows whom.</summary>
    public IReadOnlyList<string> Friends => [];

    public void Recognise(string name, string word, Action<SocialUser> whenDone) => App.InBackground(
        () => Rfc2898DeriveBytes.Pbkdf2(Simple(word), Encoding.UTF8.GetBytes(Simple(name)), Rounds, HashAlgorithmName.SHA256, IdSize + TokenSize),
        proof => whenDone(new($"{BitConverter.ToUInt64(proof) >> 1}", Convert.ToHexString(proof, IdSize, TokenSize), name.Trim())));

    public void LogIn(SocialUser user)
    {
        ProtectedStore.Set(IdKey, user.Id);
        ProtectedStore.Set(TokenKey, user.Token);
        ProtectedStore.Set(NameKey, user.Name);
    }

    public void LogOut()
    {
        foreach (string key in new[] { IdKey, TokenKey, NameKey }) ProtectedStore.Delete(key);
    }

    // Nobody remembers whether he wrote a capital.
    static string Simple(string text) => text.Trim().Normalize(NormalizationForm.FormKC).ToUpperInvariant();
}
