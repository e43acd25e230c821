namespace Hopreel.Phone;

/// <summary>A social network, in which players have the same identity on every computer.</summary>
public interface ISocialNetwork
{
    /// <summary>The player's account. Null if they have not signed in.</summary>
    SocialUser? User { get; }

    /// <summary>Returns the id of the account that is signed in in the folder of the given player of this computer. Null if there is none.</summary>
    /// <param name="player">See <see cref="AppSettings.Player"/>.</param>
    string? FindUserId(string player);

    /// <summary>The ids of those friends of the player that the network reveals to the game.</summary>
    IReadOnlyList<string> Friends { get; }

    /// <summary>Finds the account with this name and magic word (password). Does not sign the player in.</summary>
    void FindAccount(string name, string magicWord, Action<SocialUser> whenDone);

    void LogIn(SocialUser user);
}

/// <summary>An account in the social network.</summary>
/// <param name="Id">A number that identifies the account. Not secret.</param>
/// <param name="Token">Secret. Proves that the account belongs to the player.</param>
public sealed record SocialUser(string Id, string Token, string Name);
