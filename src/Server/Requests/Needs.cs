namespace Hopreel.Server.Requests;

/// <summary>What a request must contain for a path to answer it.</summary>
enum Needs
{
    Nothing,

    /// <summary>A valid signature of the body. The values below need it, too.</summary>
    Signature,

    /// <summary>A session token, which every login returns.</summary>
    Session,

    /// <summary>The permanent token, which the first login on a computer returns.</summary>
    Token,
}
