namespace Hopreel.Server.Door;

/// <summary>What a caller must show.</summary>
enum Needs
{
    Nothing,

    /// <summary>This and all that follow: the signature of the body's bytes.</summary>
    Signature,

    /// <summary>A session that a login gave.</summary>
    Session,

    /// <summary>The lasting token that the first login gave.</summary>
    Token,
}
