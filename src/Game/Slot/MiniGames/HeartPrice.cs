namespace Hopreel.Game.Slot.MiniGames;

/// <summary>Lets a button take a heart for what it gives, or none while lives are endless. It shows which, and is grey when there is no heart.</summary>
sealed class HeartPrice(Action whenPaid) : Component
{
    static GameController Game => GameController.Instance!;

    protected override void OnCreate()
    {
        ((Button)Object).Clicked += Pay;
        OnUpdate();
    }

    // Endless lives may end while the player thinks.
    protected override void OnUpdate()
    {
        Object.Interactable = Game.IsInfiniteLives || Game.GetHearts() > 0;
        ((KitIconButton)Object).Icon.Picture = App.Art.Get(Game.IsInfiniteLives ? "icons/heart-infinite" : "icons/heart");
    }

    void Pay()
    {
        if (!Game.IsInfiniteLives) Game.RemoveOneHeart();
        whenPaid();
    }
}
