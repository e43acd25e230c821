namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>
/// What pictures and characters do wherever they stand at a fair, by the beginning of their names: content/settings/MapHabits.json.
/// That of a bundle brings the habits of its own pictures.
/// </summary>
public sealed class MapHabits : Dictionary<string, PictureHabits>
{
    /// <summary>A picture or a character that does what it usually does.</summary>
    public static SceneObject Build(PlacedPicture picture)
    {
        SceneObject built = picture.rig ? new Skeleton(picture.name) : new Image(picture.name);
        foreach (var (name, habits) in ResourceManager.GetNewestSettings<MapHabits>())
            if (picture.name.StartsWith(name)) habits.GiveTo(built);
        return built;
    }
}
