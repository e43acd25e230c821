namespace Hopreel.Game.Ui.Windows;

/// <summary>Keeps touches away while something outside the game is under way, such as a purchase.</summary>
public sealed class UIWaitBackground : UIBaseWindow
{
    protected internal override bool IsCover => true;

    /// <summary>What is under way must be waited for.</summary>
    public override void TryCloseWindowByEscapeButton() { }

    protected internal override void Layout()
    {
        Add(new Cover { Colour = Styles.Dusk }, new UIWaitIcon { Scale = 1.7f });
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .2f, closeSeconds: .15f);
    }
}
