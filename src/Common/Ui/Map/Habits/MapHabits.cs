namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>
/// What pictures and characters do at a fair, by the beginning of their names: content/settings/MapHabits.json. A content bundle can have a file for
/// its own pictures.
/// </summary>
public sealed class MapHabits : Dictionary<string, PictureHabits>
{
    /// <summary>Creates a picture or a character, with what it does.</summary>
    public static SceneObject Build(PlacedPicture picture)
    {
        SceneObject built = picture.rig ? new Skeleton(picture.name) : new Image(picture.name);
        foreach (var (name, habits) in ResourceManager.GetNewestSettings<MapHabits>())
            if (picture.name.StartsWith(name))
                habits.AddComponentsTo(built);
        return built;
    }
}
