namespace Hopreel.Common.Ui.Kit.Marks;

/// <summary>A picture of goods, with their amount at its lower edge.</summary>
public sealed class GoodsIcon : KitIcon
{
    public GoodsIcon(Goods goods, int count, float side = 170)
        : base(goods.Icon, side)
    {
        Name = goods.Name;
        Add(
            new Caption(() => goods.FormatAmount(count), Styles.Gold with { Size = side * .3f })
            {
                Anchor = Anchor.Bottom,
                Y = side * .17f,
                Width = side * 1.3f,
                Height = side * .4f,
            }
        );
    }
}
