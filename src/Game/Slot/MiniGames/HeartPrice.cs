namespace Hopreel.Game.Slot.MiniGames;

/// <summary>
/// Makes a button cost a heart. While the player has unlimited lives, the button costs
/// nothing and shows another icon. Otherwise, it is disabled while the player has no heart.
/// </summary>
sealed class HeartPrice(Action whenPaid) : Component
{
    static GameController Game => GameController.Instance;

    protected override void OnCreate()
    {
        ((Button)Object).Clicked += Pay;
        OnUpdate();
    }

    // Updates the button in every frame, because unlimited lives may end while it is visible.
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
