using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>Somebody who has a tip for whoever taps him. As long as he speaks, he can be seen.</summary>
/// <param name="rest">The clip that he plays otherwise.</param>
sealed class Chatty(string rest) : Component
{
    Button touched = null!;
    bool speaks;

    bool IsPointedAt => UIGameWindow.Instance?.Pointed == touched;

    protected override void OnStart()
    {
        touched = Object.GetBelow<Button>()!;
        Object.Get<Springy>()!.Tapped += Chat;
    }

    protected override void OnUpdate()
    {
        if (speaks == IsPointedAt) return;
        speaks = !speaks;
        ((Skeleton)Object).Player.Play(speaks ? "speak" : rest, loop: true);
    }

    void Chat()
    {
        TooltipsController.LeaveOut(touched.Name);
        var tip = Tip.Next();
        UIGameWindow.Instance?.ShowBubble(touched, new Column(10)
        {
            Children = [new KitIcon(tip.Icon, 92), new Caption(tip.TextKey) { MaxWidth = UIGameWindow.TextBesideBooth }],
        });
    }
}
