using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Gifts;

/// <summary>
/// A button that shows a gift pack as its box, or as its first gift if the pack has no box. A tap opens a bubble with the pack's contents. If the pack has
/// only one gift, the bubble also explains what that gift does, if there is a text for it. If the player gets only some of the gifts, the bubble says how many.
/// </summary>
public sealed class PackIcon : Button
{
    const float GiftSide = 120,
        GiftGap = 50;
    const int MaxInRow = 5;
    const float MaxTextWidth = 460;

    /// <param name="picture">Name of a picture to show instead of the box or the first gift. Empty for none.</param>
    public PackIcon(GiftPack pack, float side, string picture = "")
    {
        (Name, Width, Height) = ("Gifts", side, side);
        if (pack.box != "" && picture == "")
        {
            var box = Add(GiftPack.CreateBox(pack.box));
            (box.Anchor, box.Scale) = (Anchor.Bottom, side / box.Height);
        }
        else if (pack.gifts.Count > 0)
        {
            var icon = Add(new GoodsIcon(pack.gifts[0].Goods, pack.gifts[0].Count, side));
            if (picture != "")
                icon.Picture = App.Art.Get(picture);
        }
        Clicked += () => UIGameWindow.Instance!.ShowBubble(this, CreateBubbleContent(pack));
    }

    /// <summary>Returns a further text for the bottom of the bubble; empty for none.</summary>
    public Func<string> ExtraText { private get; init; } = () => "";

    Column CreateBubbleContent(GiftPack pack)
    {
        string use = pack.gifts is [var only] && Language.Has($"Goods.{only.Goods.Name}") ? Language.Get($"Goods.{only.Goods.Name}") : "",
            draws = pack.draws > 0 && pack.draws < pack.gifts.Count ? Language.Get("GiftBox.Draws", pack.draws) : "";
        int rows = (pack.gifts.Count - 1) / MaxInRow + 1,
            columns = (pack.gifts.Count - 1) / rows + 1;
        var gifts = new Grid(columns) { Gaps = new(GiftGap, 20) };
        foreach (var gift in pack.gifts)
        {
            var icon = gifts.Add(new GoodsIcon(gift.Goods, gift.Count, GiftSide));
            // The plus tells the player that they get all of the gifts.
            if (draws == "" && (gifts.Children.Count - 1) % columns > 0)
                icon.Add(new Label("+", Styles.Gold with { Size = 44 }) { Anchor = Anchor.Left, X = -GiftGap / 2 });
        }
        return new(20)
        {
            Children =
            [
                gifts,
                .. new[] { use, draws, ExtraText() }.Where(words => words != "").Select(words => new Label(words, Styles.Body) { MaxWidth = MaxTextWidth }),
            ],
        };
    }
}
