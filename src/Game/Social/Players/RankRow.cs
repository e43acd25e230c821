using Hopreel.Common.Gifts;

namespace Hopreel.Game.Social.Players;

/// <summary>A row of a ranking: rank, picture, name and score.</summary>
public abstract class RankRow : Button
{
    protected const float PictureSide = 92;

    const float StripHeight = 124,
        MarkSide = 84,
        WordsWidth = 290,
        ScoreWidth = 150,
        PrizeSide = 82,
        WordsBesidePrize = 230,
        ScoreBesidePrize = 94;
    const float ScoreHeight = 50,
        UnitHeight = 34,
        TokenSide = 38;

    static readonly TextStyle plainName = Styles.Body with { Size = 38 },
        goldenName = Styles.Gold with { Size = 38, Outline = 5, Shadow = 3 };
    static readonly TextStyle points = Styles.Gold with { Size = 40, Outline = 5, Shadow = 3 };

    readonly KitRow strip = new(PopupPanel.ContentWidth, StripHeight) { Gap = 16 };
    readonly RankMark mark = new(MarkSide);
    readonly KitName name = new(WordsWidth, plainName),
        about = new(WordsWidth, Styles.Small);
    readonly Label score = new("", points)
    {
        Width = ScoreWidth,
        Height = ScoreHeight,
        Align = Anchor.Right,
    };
    readonly Caption unit = new("", Styles.Small with { Size = 28 })
    {
        Width = ScoreWidth,
        Height = UnitHeight,
        Align = Anchor.Right,
    };
    readonly KitIcon token = new("icons/tournament", TokenSide);

    GiftPack? prizeShown;

    protected RankRow(SceneObject picture)
    {
        (Width, Height) = (strip.Width, strip.Height);
        strip.Add(
            mark,
            picture,
            new Column(-2) { Children = [name, about] },
            new Spacer(),
            BeforeScore,
            new Column(-4) { Align = Anchor.Right, Children = [score, unit, token] }
        );
        Add(strip);
    }

    /// <summary>The element before the score: a prize, or another number, such as the lives that a clan member has given.</summary>
    protected SceneObject BeforeScore { get; } = new("Prize") { Width = PrizeSide, Height = PrizeSide };

    /// <param name="place">Rank, counted from 0; −1 if the list is not a ranking.</param>
    /// <param name="isGolden">Whether to show the name in gold, which marks players with this month's season pass.</param>
    /// <param name="scoreIcon">Icon for the unit of the score; "" if the score is in points.</param>
    protected void Show(int place, string name, string about, long score, bool isOwn, bool isGolden = false, GiftPack? prize = null, string scoreIcon = "")
    {
        Show(prize);
        strip.IsHighlighted = isOwn;
        mark.Active = place >= 0;
        mark.Show(place);
        this.name.Style = isGolden ? goldenName : plainName;
        this.name.Show(name);
        this.about.Show(about);
        this.score.Text = Language.FormatNumber(score);
        unit.SetText(() => Language.Get(Language.PluralKey("Profile.Score", score)));
        (unit.Active, token.Active) = (scoreIcon == "", scoreIcon != "");
        if (scoreIcon != "")
            token.Picture = App.Art.Get(scoreIcon);
    }

    void Show(GiftPack? gifts)
    {
        if (prizeShown != gifts)
        {
            prizeShown = gifts;
            BeforeScore.DestroyChildren();
            if (gifts != null)
                BeforeScore.Add(new PackIcon(gifts, PrizeSide));
        }
        BeforeScore.Active = BeforeScore.Children.Count > 0;
        name.Width = about.Width = BeforeScore.Active ? WordsBesidePrize + PrizeSide - BeforeScore.Width : WordsWidth;
        score.Width = unit.Width = BeforeScore.Active ? ScoreBesidePrize : ScoreWidth;
    }
}
