namespace Hopreel.Phone;

/// <summary>Where people have a name that follows them from one computer to the next.</summary>
public interface ISocialNetwork
{
    /// <summary>Null for who has not signed in.</summary>
    SocialUser? User { get; }

    /// <summary>The ids of those whom he knows there, as far as it tells.</summary>
    IReadOnlyList<string> Friends { get; }

    /// <summary>Signs in, and calls back when it is done.</summary>
    void LogIn(string name, string word, Action whenDone);

    void LogOut();
}

/// <param name="Id">A number that everybody may know.</param>
/// <param name="Token">Proves that it is he.</param>
public sealed record SocialUser(string Id, string Token, string Name);
