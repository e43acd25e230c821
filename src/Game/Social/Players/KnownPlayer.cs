namespace Hopreel.Game.Social.Players;

/// <summary>Somebody's tag and name, and where his picture is, if he has one.</summary>
public sealed class KnownPlayer
{
    public string usertag = "", fbname = "", fbpic = "";

    /// <summary>He is among the player's friends.</summary>
    public bool friend;
}
