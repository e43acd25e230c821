namespace Hopreel.Common.Ui.Popups;

/// <summary>How to come by a currency. Its parts spring up one after another, in a second all in all.</summary>
public sealed class UIReceiveCurrencyPopup : UIPopupWindow
{
    const float AllSeconds = 1, IconSide = 210, LightWidth = 560;

    static readonly PerRun<Dictionary<Goods, Action>> places = new(() => []);

    readonly KitIcon icon = new("icons/coins", IconSide);
    readonly SceneObject light = new() { Width = IconSide, Height = IconSide };
    readonly Caption text = PopupPanel.Paragraph("ReceiveCurrency.Coins");
    readonly KitButton ok = new(ButtonColour.Green, "Button.OK"), shop = new(ButtonColour.Blue, "HUD.Icon.Shop");
    readonly Row buttons = new(36);
    readonly List<Tween> growing = [];
    PopupPanel panel = null!;

    /// <summary>Opens where something that the HUD counts can be had at once. Features name their own.</summary>
    public static Dictionary<Goods, Action> Places => places.Value;

    /// <summary>Set before each opening.</summary>
    public SoftCurrencyType currencyType { get; set; } = SoftCurrencyType.Coins;

    /// <param name="missing">So much more costs what the player wants.</param>
    public static void Tell(SoftCurrencyType type, int missing = 0)
    {
        var popup = UIMainController.Window<UIReceiveCurrencyPopup>();
        popup.currencyType = type;
        popup.OpenWindow();
        if (missing > 0) popup.panel.Ribbon.Title.Say(() => Language.Get($"ReceiveCurrency.{type}.Missing", Language.Number(missing)));
    }

    public override void OpenWindow()
    {
        icon.Picture = App.Art.Get(Goods.Of(currencyType).Icon);
        panel.Ribbon.Title.Key = $"ReceiveCurrency.{currencyType}.Title";
        text.Key = $"ReceiveCurrency.{currencyType}";
        shop.Active = Places.ContainsKey(Goods.Of(currencyType));
        base.OpenWindow();

        foreach (var tween in growing) tween.Kill();
        growing.Clear();
        SceneObject[] parts = [light, text, buttons];
        float each = AllSeconds / parts.Length;
        for (int i = 0; i < parts.Length; i++)
        {
            parts[i].Scale = 0;
            growing.Add(parts[i].ScaleTo(1, each).Ease(Ease.OutBack).Delay(each * i));
        }
    }

    protected internal override void Layout()
    {
        buttons.Add(shop, ok);
        light.Add(Sparkle.Rays(LightWidth), icon);
        Show(panel = new PopupPanel("ReceiveCurrency.Coins.Title") { Children = [light, text, buttons] });
        ok.Clicked += () => CloseWindow(PopupCallbackType.Accepted);
        shop.Clicked += () =>
        {
            CloseWindow(PopupCallbackType.Accepted);
            Places[Goods.Of(currencyType)]();
        };
    }
}
