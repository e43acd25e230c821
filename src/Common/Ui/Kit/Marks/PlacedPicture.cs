namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A picture or a character and its place in a scene, as the lists of layers in content/settings give them.</summary>
public class PlacedPicture
{
    public string name = "";

    /// <summary>Whether the name is that of a character's rig, not of a picture.</summary>
    public bool rig;

    public float x,
        y;
    public float scale = 1;

    /// <summary>How much it moves when the scene sways: 0 for the far background, 1 for the nearest layer.</summary>
    public float drift;
}
