using Hopreel.Common.Gifts;

namespace Hopreel.Game.Social.Players;

/// <summary>A strip of a ranking: the place, a picture, who it is, and the score.</summary>
public abstract class RankRow : Button
{
    protected const float PictureSide = 92;

    const float StripHeight = 124, MarkSide = 84, WordsWidth = 290, ScoreWidth = 150, PrizeSide = 82, WordsBesidePrize = 240, ScoreBesidePrize = 84;

    static readonly TextStyle plainName = Styles.Body with { Size = 38 }, goldenName = Styles.Gold with { Size = 38, Outline = 5, Shadow = 3 };
    static readonly TextStyle points = Styles.Gold with { Size = 40, Outline = 5, Shadow = 3 };

    readonly KitRow strip = new(PopupPanel.ContentWidth, StripHeight) { Gap = 16 };
    readonly RankMark mark = new(MarkSide);
    readonly KitName name = new(WordsWidth, plainName), about = new(WordsWidth, Styles.Small with { Size = 28 });
    readonly Label score = new("", points) { Width = ScoreWidth, Height = 60, Align = Anchor.Right };

    readonly SceneObject prize = new("Prize") { Width = PrizeSide, Height = PrizeSide };
    GiftPack? prizeShown;

    protected RankRow(SceneObject picture)
    {
        (Width, Height) = (strip.Width, strip.Height);
        strip.Add(mark, picture, new Column(-2) { Children = [name, about] }, new Space(), prize, score);
        Add(strip);
    }

    /// <param name="place">−1 for who stands in no ranking here.</param>
    /// <param name="isGolden">Whether his name shines.</param>
    protected void Show(int place, string name, string about, long score, bool isOwn, bool isGolden = false, GiftPack? prize = null)
    {
        Show(prize);
        strip.IsOwn = isOwn;
        mark.Active = place >= 0;
        mark.Show(place);
        this.name.Style = isGolden ? goldenName : plainName;
        this.name.Show(name);
        this.about.Show(about);
        this.score.Text = Language.Number(score);
    }

    void Show(GiftPack? gifts)
    {
        prize.Active = gifts != null;
        name.Width = about.Width = gifts != null ? WordsBesidePrize : WordsWidth;
        score.Width = gifts != null ? ScoreBesidePrize : ScoreWidth;
        if (prizeShown == gifts) return;
        prizeShown = gifts;
        prize.DestroyChildren();
        if (gifts != null) prize.Add(new PackIcon(gifts, PrizeSide));
    }
}
