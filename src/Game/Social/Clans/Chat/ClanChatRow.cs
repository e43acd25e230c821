namespace Hopreel.Game.Social.Clans.Chat;

/// <summary>
/// A row of the chat, for messages of any kind. As the list scrolls, the same row shows different
/// messages, so it keeps one element for each kind that it has shown.
/// </summary>
public sealed class ClanChatRow : Column, IView<ClanChatMsgCommon>
{
    public void Show(ClanChatMsgCommon message)
    {
        Name = message.timestamp;
        foreach (var bubble in Children)
            bubble.Active = false;
        switch (message)
        {
            case ClanChatMsgGift gift:
                Show<UIClanChatBattlePassItem, ClanChatMsgGift>(gift);
                break;
            case ClanChatMsgRequestLife request:
                Show<UIClanChatRequestLifeItem, ClanChatMsgRequestLife>(request);
                break;
            case ClanChatMsgNews news:
                Show<UIClanChatNewsItem, ClanChatMsgNews>(news);
                break;
            case ClanChatMsgWords words:
                Show<UIClanChatMsgItem, ClanChatMsgWords>(words);
                break;
        }
    }

    void Show<TBubble, TMessage>(TMessage message)
        where TBubble : SceneObject, IView<TMessage>, new()
    {
        var bubble = Children.OfType<TBubble>().FirstOrDefault() ?? Add(new TBubble());
        bubble.Active = true;
        bubble.Show(message);
    }
}
