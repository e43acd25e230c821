namespace Hopreel.Game.Ui.Map;

/// <summary>What the fair wears in a season: the settings MapDressing of a content bundle.</summary>
public sealed class MapDressing
{
    /// <summary>1 to 12, each year.</summary>
    public int[] months = [];

    /// <summary>The picture of what falls from the sky, such as a snowflake, and how many fall each second.</summary>
    public string falls = "";

    /// <inheritdoc cref="falls"/>
    public float fallsPerSecond = 5;

    public Ornament[] pictures = [];

    /// <summary>What lies on the picture of the loading window.</summary>
    public Ornament[] loading = [];
}

/// <summary>A picture that sits on one of the map's own, and moves with it.</summary>
public sealed class Ornament : PlacedPicture
{
    /// <summary>The picture below, or one that is called alike at another fair. x and y count from its middle.</summary>
    public string on = "";
}
