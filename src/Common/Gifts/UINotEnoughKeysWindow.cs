namespace Hopreel.Common.Gifts;

/// <summary>
/// The window of the treasure chest, which the player can open for three keys. If the player has too few, the window says where to find more.
/// </summary>
public sealed class UINotEnoughKeysWindow : UIPopupWindow
{
    public const int KeysPerChest = 3;

    const float ChestRoom = 330,
        ChestScale = 1.2f,
        KeySide = 130,
        MissingOpacity = .2f,
        KeyTime = .3f,
        KeyGap = .12f;

    readonly GiftPack treasure = GiftPack.Of("KeyChest");
    readonly KitIcon[] keys = [.. Enumerable.Range(0, KeysPerChest).Select(_ => new KitIcon("icons/keys", KeySide))];
    readonly Caption words = PopupPanel.Paragraph();
    readonly KitButton button = new(ButtonColour.Green, "Button.OK", 420);
    Skeleton chest = null!;
    int shownKeys;

    /// <summary>How many times the player can open the chest with their keys.</summary>
    public static int AffordableOpenings => Keys / KeysPerChest;

    static int Keys => GameController.Instance.GetCurrency(SoftCurrencyType.Keys);

    public override void OpenWindow()
    {
        shownKeys = 0;
        ShowKeys();
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        chest = GiftPack.CreateBox(treasure.box);
        (chest.Anchor, chest.Scale) = (Anchor.Bottom, ChestScale);
        button.Clicked += OpenChest;
        Show(
            new PopupPanel("NotEnoughKeysWindow.Title.Keys")
            {
                Children =
                [
                    new Button
                    {
                        Name = "Chest",
                        Width = 420,
                        Height = ChestRoom,
                        WhenClicked = OnChestClick,
                        Children = [Sparkle.Rays(620), chest],
                    },
                    new Row(24) { Children = keys },
                    words,
                    button,
                ],
            }
        );
    }

    // Shows keys that arrive from a gift while the window is open. The keys that the chest takes stay visible until the window has closed.
    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (Keys > shownKeys)
            ShowKeys();
    }

    void ShowKeys()
    {
        bool opens = AffordableOpenings > 0;
        button.Word.Key = opens ? "NotEnoughKeysWindow.Open" : "Button.OK";
        words.Key = opens ? "NotEnoughKeysWindow.Enough" : "NotEnoughKeysWindow.Description.Keys";
        chest.Player.Play(opens ? "jump" : "idle", loop: true);
        for (int i = 0; i < KeysPerChest; i++)
        {
            keys[i].KillTweens();
            (keys[i].Opacity, keys[i].Scale) = (i < Keys ? 1 : MissingOpacity, 1);
            if (i < Keys && i >= shownKeys)
                keys[i].ScaleFrom(0, KeyTime).Ease(Ease.OutBack).Delay(KeyTime + i * KeyGap);
        }
        shownKeys = Keys;
    }

    void OnChestClick()
    {
        if (AffordableOpenings > 0)
            OpenChest();
        else
        {
            // Too few keys: the chest jumps, but stays shut.
            chest.Player.Play("jump");
            chest.Player.Queue("idle");
            AudioManager.PlayUISound("chestjump");
        }
    }

    void OpenChest()
    {
        CloseWindow(PopupCallbackType.Accepted);
        // Does not save the spent keys yet, so that the next save records them together with the treasure.
        if (GameController.Instance.TrySubstractCurrency(KeysPerChest, SoftCurrencyType.Keys, ignoreSave: true))
            UIOpenGiftBoxPopup.Give(treasure);
    }
}
