using SkiaSharp;

namespace Hopreel.Common.Ui.Windows;

/// <summary>Two black bars that come from above and below and meet in the middle. They can show a text.</summary>
public sealed class UIBlackoutScreen : SceneObject
{
    /// <summary>How far each bar reaches beyond the middle of the screen.</summary>
    const float Overlap = 96;

    /// <summary>Height of each bar, which is enough for very tall windows.</summary>
    const float BarHeight = 2400;

    readonly Blind topBlind = new(side: 1),
        bottomBlind = new(side: -1);
    readonly Caption caption = new("", Styles.Gold) { Width = 900, Wrap = true };

    public UIBlackoutScreen()
    {
        Anchor = Anchor.Fill;
        Active = false;
        Add(topBlind, bottomBlind, caption);
    }

    public float Duration { get; init; } = 1;

    static float Away => App.Screen.VisibleSize.Y / 2 + Overlap;

    public void Show(string textKey = "")
    {
        Active = true;
        caption.Active = false;
        (caption.Text, caption.Key) = ("", textKey);
        Move(topBlind, Away, 0);
        Move(bottomBlind, -Away, 0).OnComplete(() => caption.Active = true);
    }

    public void Hide()
    {
        caption.Active = false;
        Move(topBlind, topBlind.Offset, Away);
        Move(bottomBlind, bottomBlind.Offset, -Away).OnComplete(() => Active = false);
    }

    Tween Move(Blind blind, float from, float to)
    {
        blind.KillTweens();
        return Tweens.Value(from, to, Duration, offset => blind.Offset = offset, blind).Ease(Ease.InOutSine);
    }

    sealed class Blind : SceneObject
    {
        readonly float home;

        public Blind(int side)
        {
            home = side * (BarHeight / 2 - Overlap);
            (Width, Height, Touchable) = (8000, BarHeight, true);
        }

        public float Offset
        {
            get => Y - home;
            set => Y = home + value;
        }

        protected override void Draw(Painter painter) => painter.Canvas.DrawRect(Bounds, painter.Fill(SKColors.Black));
    }
}
