namespace Hopreel.Phone;

/// <summary>Where people have a name that follows them from one computer to the next.</summary>
public interface ISocialNetwork
{
    /// <summary>Null for who has not signed in.</summary>
    SocialUser? User { get; }

    /// <summary>The ids of those whom he knows there, as far as it tells.</summary>
    IReadOnlyList<string> Friends { get; }

    /// <summary>Tells who has this name and word. Nobody is signed in by that.</summary>
    void Recognise(string name, string word, Action<SocialUser> whenDone);

    void LogIn(SocialUser user);

    void LogOut();
}

/// <param name="Id">A number that everybody may know.</param>
/// <param name="Token">Proves that it is he.</param>
public sealed record SocialUser(string Id, string Token, string Name);
