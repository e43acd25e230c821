namespace Hopreel.Common.Ui.Kit.Marks;

public enum BarColour { Green, Gold, Violet }

/// <summary>A trough that fills from the left, with words on it if wanted.</summary>
public sealed class KitBar : Slider
{
    const float Rim = 9, GrowingSeconds = .6f;

    public KitBar(float width, BarColour colour = BarColour.Green) : base("kit/bar-trough")
    {
        (Width, Touchable) = (width, false);
        Bar = new ProgressFill($"kit/bar-{colour.FileName()}") { Anchor = Anchor.Fill, Width = -2 * Rim, Height = -2 * Rim };
        Add(Words = new Label("", Styles.SmallButton with { Size = 34 }) { Anchor = Anchor.Fill, Width = -60, Height = -14 });
    }

    public Label Words { get; }

    /// <summary>Shows how much of something is done, in words too. Animated, it grows there from an older value.</summary>
    public void SetData(int maxValue, int needValue, int oldValue = 0, bool needAnimation = false)
    {
        this.KillTweens();
        Max = maxValue;
        needValue = Math.Clamp(needValue, 0, Math.Max(0, maxValue));
        Words.Text = $"{needValue} / {maxValue}";
        Value = needAnimation ? oldValue : needValue;
        if (needAnimation) Tweens.Value(Value, needValue, GrowingSeconds, value => Value = value, this);
    }
}
