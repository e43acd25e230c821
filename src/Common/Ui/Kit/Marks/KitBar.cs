namespace Hopreel.Common.Ui.Kit.Marks;

public enum BarColour
{
    Green,
    Gold,
    Violet,
}

/// <summary>A progress bar, which fills from the left. It can show a text.</summary>
public sealed class KitBar : Image
{
    const float Rim = 9,
        GrowingSeconds = .6f;

    readonly ProgressFill fill;
    float max = 1,
        number;

    public KitBar(float width, BarColour colour = BarColour.Green)
        : base("kit/bar-trough")
    {
        Width = width;
        Add(
            fill = new ProgressFill($"kit/bar-{colour.FileName()}")
            {
                Anchor = Anchor.Fill,
                Width = -2 * Rim,
                Height = -2 * Rim,
                FillAmount = 0,
            }
        );
        Add(
            Words = new Label("", Styles.SmallButton with { Size = 34 })
            {
                Anchor = Anchor.Fill,
                Width = -60,
                Height = -14,
            }
        );
    }

    /// <summary>Raised when <see cref="Value"/> or the filled share of the bar has changed.</summary>
    public event Action? Changed;

    public Label Words { get; }

    /// <summary>The value at which the bar is full.</summary>
    public float Max
    {
        get => max;
        set
        {
            max = value;
            Value = number;
        }
    }

    /// <summary>The progress that the bar shows. Always between 0 and <see cref="Max"/>: other values are replaced by the nearer limit.</summary>
    public float Value
    {
        get => number;
        set
        {
            var before = (number, fill.FillAmount);
            number = Math.Clamp(value, 0, Math.Max(0, max));
            fill.FillAmount = max > 0 ? number / max : 0;
            if ((number, fill.FillAmount) != before)
                Changed.Raise();
        }
    }

    public bool IsFull => fill.FillAmount >= 1;

    public Tween GrowTo(float value, float seconds) => Tweens.Value(Value, value, seconds, shown => Value = shown, this);

    /// <summary>Shows progress, also as a text such as "3 / 10". If animated, the bar grows from the old value.</summary>
    public void SetData(int maxValue, int needValue, int oldValue = 0, bool needAnimation = false)
    {
        this.KillTweens();
        Max = maxValue;
        needValue = Math.Clamp(needValue, 0, Math.Max(0, maxValue));
        Words.Text = $"{Language.FormatNumber(needValue)} / {Language.FormatNumber(maxValue)}";
        Value = needAnimation ? oldValue : needValue;
        if (needAnimation)
            GrowTo(needValue, GrowingSeconds);
    }
}
