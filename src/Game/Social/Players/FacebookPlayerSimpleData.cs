namespace Hopreel.Game.Social.Players;

/// <summary>Somebody's name, and where his picture is.</summary>
public sealed class FacebookPlayerSimpleData
{
    public string fbname = "", fbpic = "";
}
