namespace Hopreel.Tests;

/// <summary>
/// A small feature of a test, with which it looks at what features are given, such as a place on the map. With it comes a window
/// for whatever it opens.
/// </summary>
public abstract class OwnFeature : Feature
{
    public const string Window = "OwnWindow";

    public override WindowTemplate[] Windows => [WindowTemplate.Of<OwnWindow>(Window)];

    protected static void Open() => UIMainController.Open<OwnWindow>();

    public sealed class OwnWindow : UIPopupWindow
    {
        protected internal override void Layout() => Show(new PopupPanel("HUD.Soon"));
    }
}
