namespace Hopreel.Game.Slot.MiniGames;

/// <summary>
/// Makes a button cost a heart, or nothing while the player has unlimited lives. The button's icon shows which. Without a heart, it is disabled.
/// </summary>
sealed class HeartPrice(Action whenPaid) : Component
{
    static GameController Game => GameController.Instance!;

    protected override void OnCreate()
    {
        ((Button)Object).Clicked += Pay;
        OnUpdate();
    }

    // Checked in every frame, because unlimited lives may end while the button is visible.
    protected override void OnUpdate()
    {
        Object.Interactable = Game.IsInfiniteLives || Game.GetHearts() > 0;
        ((KitIconButton)Object).Icon.Picture = App.Art.Get(Game.IsInfiniteLives ? "icons/heart-infinite" : "icons/heart");
    }

    void Pay()
    {
        if (!Game.IsInfiniteLives)
            Game.RemoveOneHeart();
        whenPaid();
    }
}
