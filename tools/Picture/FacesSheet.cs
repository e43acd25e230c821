/*
 * Shows one icon for each entry of Faces.All, in that order, in rows of eight.
 */
namespace Hopreel.Picture;

/// <summary>All faces that players can choose.</summary>
sealed class FacesSheet : SceneObject
{
    public FacesSheet()
    {
        Anchor = Anchor.Fill;
        Add(new ScreenOverlay { Colour = Styles.Night });
        Add(new Grid(columns: 8, gap: 6) { Children = [.. Faces.All.Select(face => new KitIcon(face, 126))] });
    }
}
