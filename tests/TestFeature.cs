namespace Hopreel.Tests;

/// <summary>
/// Base class for a small feature that a test defines itself, to test what the game offers to every feature, such as an icon on the map.
/// It includes a window for the feature to open.
/// </summary>
public abstract class TestFeature : Feature
{
    public const string Window = "TestWindow";

    public override WindowTemplate[] Windows => [WindowTemplate.Of<TestWindow>(Window)];

    protected static void Open() => UIMainController.Open<TestWindow>();

    public sealed class TestWindow : UIPopupWindow
    {
        protected internal override void Layout() => Show(new PopupPanel("HUD.Soon"));
    }
}
