namespace Hopreel.Game.Ui.Map;

/// <summary>One picture of the fairground, as content/settings/MapLayers.json lists them from back to front.</summary>
public sealed class MapLayer
{
    public string name = "";

    /// <summary>The name is that of a character, not of a picture.</summary>
    public bool rig;

    public float x, y;
    public float scale = 1;

    /// <summary>How much it moves when the view sways: 0 far away, 1 right in front.</summary>
    public float drift;
}
