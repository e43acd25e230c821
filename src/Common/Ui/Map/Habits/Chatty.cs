using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>A character that tells the player a tip at each tap. It plays the clip "speak" while the tip is shown.</summary>
/// <param name="rest">The clip that the character plays while it tells no tip.</param>
sealed class Chatty(string rest) : Component
{
    Button touched = null!;
    bool speaks;

    bool IsPointedAt => UIGameWindow.Instance?.BubbleTarget == touched;

    protected override void OnStart()
    {
        touched = Object.GetInChildren<Button>()!;
        Object.Get<TapReaction>()!.Tapped += Chat;
    }

    protected override void OnUpdate()
    {
        if (speaks == IsPointedAt)
            return;
        speaks = !speaks;
        ((Skeleton)Object).Player.Play(speaks ? "speak" : rest, loop: true);
    }

    void Chat()
    {
        TooltipsController.MarkAsKnown(touched.Name);
        var tip = Tip.Next();
        UIGameWindow.Instance?.ShowBubble(
            touched,
            new Column(10) { Children = [new KitIcon(tip.Icon, 92), new Caption(tip.TextKey) { MaxWidth = UIGameWindow.MaxTextWidthBesideBooth }] },
            replaces: true
        );
    }
}
