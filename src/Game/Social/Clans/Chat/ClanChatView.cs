namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>The talk of the player's clan, where members ask for lives, help each other and leave gifts. It asks for news whenever it comes into view.</summary>
public sealed class ClanChatView : SceneObject
{
    public ClanChatView(float width, float height) : base("Chat") => (Width, Height) = (width, height);

    /// <summary>Whose talk it is: another clan than before, or the same with news of it.</summary>
    public void Show(ClanInfoS clan) { }
}
