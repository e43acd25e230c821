namespace Hopreel.Server.Requests;

/// <summary>What a request must contain so that the server accepts it.</summary>
enum Needs
{
    Nothing,

    /// <summary>A valid signature of the body. Requests that need a session or a token need the signature, too.</summary>
    Signature,

    /// <summary>A session token, which every login returns.</summary>
    Session,

    /// <summary>A permanent token. Every login returns one: the client's own if it is still valid, or else a new one.</summary>
    Token,
}
