/*
 * Shows the next tip in a bubble at its object whenever the Springy beside it is tapped.
 */
using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Tooltips;

namespace Hopreel.Game.Ui.Map;

/// <summary>Somebody who has a tip for whoever taps him.</summary>
sealed class Chatty : Component
{
    const float TextWidth = 440;

    /// <summary>
    /// A Springy must be on the object by now.
    /// </summary>
    protected override void OnStart() => Object.Get<Springy>()!.Tapped += Chat;

    void Chat()
    {
        TooltipsController.LeaveOut(Object.Name);
        var tip = Tip.Next();
        // Without a game window no bubble appears.
        UIGameWindow.Instance?.ShowBubble(Object, new Row(24)
        {
            Children = [new KitIcon(tip.Icon, 92), new Caption(tip.TextKey) { MaxWidth = TextWidth }],
        });
    }
}
