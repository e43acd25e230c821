namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A picture or a character and its place, as the lists of a scene's layers in content/settings give them.</summary>
public class PlacedPicture
{
    public string name = "";

    /// <summary>The name is that of a character, not of a picture.</summary>
    public bool rig;

    public float x, y;
    public float scale = 1;

    /// <summary>How much it moves when the view sways: 0 far away, 1 right in front.</summary>
    public float drift;
}
