namespace Hopreel.Common.Ui.Popups;

/// <summary>Explains to the player how to get more of a currency. The icon, the text and the button appear one after another.</summary>
public sealed class UIReceiveCurrencyPopup : UIPopupWindow
{
    const float AllSeconds = 1,
        IconSide = 210,
        LightWidth = 560;

    /// <summary>
    /// For each kind of goods, opens the window where the player can get more of it at once. Features supply these actions; for example, the shop supplies the
    /// one for coins. If there is none, this popup explains how to get the goods.
    /// </summary>
    public static readonly SuppliedPerKey<Goods, Action> RefillWindows = new();

    readonly KitIcon icon = new("icons/coins", IconSide);
    readonly SceneObject light = new() { Width = IconSide, Height = IconSide };
    readonly Caption text = PopupPanel.Paragraph("ReceiveCurrency.Coins");
    readonly KitButton ok = new(ButtonColour.Green, "Button.OK");
    readonly List<Tween> growing = [];
    PopupPanel panel = null!;

    /// <summary>The currency that the popup explains. Set it before each opening.</summary>
    public SoftCurrencyType currencyType { get; set; } = SoftCurrencyType.Coins;

    /// <param name="missing">How much the player lacks for what they want to buy. 0 if they do not want to buy anything.</param>
    /// <param name="thing">What the player wants to buy, as a text in their language.</param>
    public static void Tell(SoftCurrencyType type, int missing = 0, string thing = "")
    {
        var popup = UIMainController.Window<UIReceiveCurrencyPopup>();
        popup.currencyType = type;
        popup.OpenWindow();
        if (missing == 0)
            return;
        popup.panel.Ribbon.Title.SetText(() => thing);
        popup.text.SetText(() =>
            $"{Language.Get($"ReceiveCurrency.{type}.Missing", Language.FormatNumber(missing))}\n{Language.Get($"ReceiveCurrency.{type}")}"
        );
    }

    public override void OpenWindow()
    {
        icon.Picture = App.Art.Get(Goods.Of(currencyType).Icon);
        panel.Ribbon.Title.Key = $"ReceiveCurrency.{currencyType}.Title";
        text.Key = $"ReceiveCurrency.{currencyType}";
        base.OpenWindow();

        foreach (var tween in growing)
            tween.Kill();
        growing.Clear();
        SceneObject[] parts = [light, text, ok];
        float each = AllSeconds / parts.Length;
        for (int i = 0; i < parts.Length; i++)
        {
            parts[i].Scale = 0;
            growing.Add(parts[i].ScaleTo(1, each).Ease(Ease.OutBack).Delay(each * i));
        }
    }

    protected internal override void Layout()
    {
        light.Add(Sparkle.Rays(LightWidth), icon);
        Show(panel = new PopupPanel("ReceiveCurrency.Coins.Title") { Children = [light, text, ok] });
        ok.Clicked += () => CloseWindow(PopupCallbackType.Accepted);
    }
}
