/*
 * Lists each entry of Goods.All in a grid of six columns, as an icon with its internal name below.
 * The names are the untranslated goods.Name, and Thing builds one cell.
 */
using Hopreel.Common.Core.State;

namespace Hopreel.Picture;

/// <summary>Everything that players can be given, with the names used in the save.</summary>
sealed class GoodsSheet : SceneObject
{
    const int Columns = 6;
    const float Side = 104,
        CellWidth = 170,
        CellHeight = 196,
        NameDrop = 84;

    public GoodsSheet()
    {
        Anchor = Anchor.Fill;
        Add(new ScreenOverlay { Colour = Styles.Night }, new Grid(Columns) { CellSize = new(CellWidth, CellHeight), Children = [.. Goods.All.Select(Thing)] });
    }

    /// <summary>
    /// Timed goods get an amount of 3600 and the others 5, so that both kinds of amount appear.
    /// </summary>
    static SceneObject Thing(Goods goods) =>
        new()
        {
            Children =
            [
                new GoodsIcon(goods, goods.IsTimed ? 3600 : 5, Side),
                new Label(goods.Name, Styles.Tag with { Size = 22 })
                {
                    Y = -NameDrop,
                    Width = CellWidth,
                    Height = 30,
                },
            ],
        };
}
