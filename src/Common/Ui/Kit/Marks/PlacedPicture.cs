namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A picture or a character, and its position in a scene. The lists of layers in content/settings consist of these.</summary>
public class PlacedPicture
{
    public string name = "";

    /// <summary>Whether the name belongs to a character's rig. If not, it belongs to a picture.</summary>
    public bool rig;

    public float x,
        y;
    public float scale = 1;

    /// <summary>How much the picture moves when the scene sways: 0 for the far background, 1 for the nearest layer.</summary>
    public float drift;
}
