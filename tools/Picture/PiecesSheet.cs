/*
 * Shows two progress paths, one winding and one straight, above two ArcRows of face icons. The
 * paths take their steps through SetData after construction, so they are built before being added.
 */
namespace Hopreel.Picture;

/// <summary>Building blocks for the windows of features: paths with steps, and rows on an arc or in groups.</summary>
sealed class PiecesSheet : SceneObject
{
    public PiecesSheet()
    {
        Anchor = Anchor.Fill;
        var winding = new UIProgressLine(new(-420, 0), new(-150, 320), new(150, -320), new(420, 0)) { Y = 480 };
        winding.SetData(7, 3);
        var straight = new UIProgressLine(new(-420, 0), new(420, 0)) { Y = 200 };
        straight.SetData(5, 5);
        Add(new ScreenOverlay { Colour = Styles.Night });
        Add(
            winding,
            straight,
            new ArcRow(10)
            {
                Y = -120,
                Radius = 700,
                Children = [.. Players(5, 150)],
            },
            new ArcRow(10)
            {
                Y = -430,
                GroupSize = 3,
                GroupGap = 60,
                Children = [.. Players(7, 100)],
            }
        );
    }

    /// <summary>
    /// Take gives fewer icons, not an error, if there are fewer faces than count. Seven icons in
    /// groups of three make groups of 3, 3 and 1.
    /// </summary>
    static IEnumerable<SceneObject> Players(int count, float side) => Faces.All.Take(count).Select(face => new KitIcon(face, side));
}
