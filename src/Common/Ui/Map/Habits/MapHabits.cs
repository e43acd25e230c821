namespace Hopreel.Common.Ui.Map.Habits;

/// <summary>
/// What pictures and characters do by themselves and at a tap on the map, from content/settings/MapHabits.json. A row applies to all pictures whose names
/// begin with its key. A content bundle can have such a file for its own pictures.
/// </summary>
public sealed class MapHabits : Dictionary<string, PictureHabits>
{
    /// <summary>Creates a picture or a character, and adds the components for what it does.</summary>
    public static SceneObject Build(PlacedPicture picture)
    {
        SceneObject built = picture.rig ? new Skeleton(picture.name) : new Image(picture.name);
        foreach (var (name, habits) in ResourceManager.GetNewestSettings<MapHabits>())
            if (picture.name.StartsWith(name))
                habits.AddComponentsTo(built);
        return built;
    }
}
