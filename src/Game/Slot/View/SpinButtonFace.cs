namespace Hopreel.Game.Slot.View;

/// <summary>The look of the large spin button: orange to start a spin, red when a tap stops the reels or automatic spins.</summary>
public sealed class SpinButtonFace : Button
{
    /// <summary>How far the cap sinks while the player presses it.</summary>
    const float HeldDepth = 36;

    /// <summary>How far the cap sinks while the reels turn.</summary>
    const float BusyDepth = 17;

    const float WordRise = 38,
        PriceRise = -50,
        PriceWidth = 150,
        PriceMargin = 16,
        CarrotSide = 60,
        HintY = -198,
        PulsesPerSecond = .45f,
        GlowWidth = 1150,
        GlowHeight = 800;

    readonly SceneObject cap;
    readonly Image glow,
        dome;
    readonly Caption word,
        hint;
    readonly Label number = new("", Styles.SmallButton);
    readonly KitIcon priceIcon = new("icons/carrot", CarrotSide);
    readonly Row priceRow = new(gap: 2) { Y = 3 };
    readonly SceneObject price;
    Spring depth = new(0);
    float pulseTime;
    bool isStopButton;

    public SpinButtonFace()
    {
        Name = "Spin";
        Silent = true;
        glow = Add(
            new Image("kit/glow")
            {
                Width = GlowWidth,
                Height = GlowHeight,
                Tint = new(0xff, 0x9a, 0x2e),
                Glow = true,
                Opacity = 0,
            }
        );
        Size = Add(new Image("machine/spin-base")).Size;
        cap = Add(new SceneObject("Cap"));
        dome = cap.Add(new Image("machine/spin-cap"));
        word = cap.Add(new Caption("Button.SPIN", Styles.Button with { Size = 112, Outline = 12, Shadow = 7 }) { Y = WordRise });
        price = cap.Add(
            new Image("kit/button-round-label")
            {
                Name = "Price",
                Y = PriceRise,
                Width = PriceWidth,
                Height = CarrotSide,
                Children = [priceRow],
            }
        );
        priceRow.Add(priceIcon, number);
        // The rim is added after the cap, so that the cap sinks behind it.
        Add(new Image("machine/spin-rim"));
        hint = Add(new Caption("", Styles.Tag) { Y = HintY });
    }

    /// <summary>The price of a spin in carrots.</summary>
    public Func<int> Price { private get; init; } = () => 0;

    /// <summary>The number of free spins that the button shows in place of the price. Null to show the price.</summary>
    public Func<int?> FreeSpins { private get; init; } = () => null;

    /// <summary>Whether a tap stops the reels or automatic spins.</summary>
    public Func<bool> IsStopButton { private get; init; } = () => false;

    /// <summary>Key of the text below the button, which is hidden while a tap stops something. Empty for none.</summary>
    public string HintKey
    {
        init => hint.Key = value;
    }

    /// <summary>Whether the reels turn. The button then stays half pressed, unless it is a stop button. A tap speeds up the spin.</summary>
    public bool IsSpinning { private get; set; }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        float delta = App.Clock.RealDelta;
        if (IsStopButton() != isStopButton)
            SwitchLook();
        int? freeSpins = FreeSpins();
        price.Active = freeSpins != null || !isStopButton;
        priceIcon.Picture = App.Art.Get(freeSpins != null ? "icons/refresh" : "icons/carrot");
        number.Text = Language.FormatNumber(freeSpins ?? Price());
        priceRow.Scale = Math.Min(1, (PriceWidth - 2 * PriceMargin) / priceRow.Width);
        depth.Step(
            IsPressed ? HeldDepth
                : IsSpinning && !isStopButton ? BusyDepth
                : 0,
            IsPressed ? .1f : .4f,
            IsPressed ? 0 : .6f,
            delta
        );
        cap.Y = -depth.Value;

        // The button pulses slowly, always starting from its normal size, so that the size never jumps.
        pulseTime = IsPressed || IsSpinning ? 0 : pulseTime + delta * PulsesPerSecond;
        float air = (1 - MathF.Cos(pulseTime * MathF.Tau)) / 2;
        cap.Scale = 1 + .035f * air;
        glow.Opacity = air;
    }

    void SwitchLook()
    {
        isStopButton = !isStopButton;
        dome.Picture = App.Art.Get(isStopButton ? "machine/spin-cap-stop" : "machine/spin-cap");
        word.Key = isStopButton ? "Button.STOP" : "Button.SPIN";
        hint.Active = !isStopButton;
        word.ScaleFrom(.6f, .4f).Ease(Ease.OutBack).Unscaled();
    }
}
