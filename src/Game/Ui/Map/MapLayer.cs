namespace Hopreel.Game.Ui.Map;

/// <summary>One picture of the fairground, as content/art/world/layers.json lists them from back to front.</summary>
public sealed class MapLayer
{
    public string name = "";
    public float x, y;

    /// <summary>How much it moves when the view sways: 0 far away, 1 right in front.</summary>
    public float drift;
}
