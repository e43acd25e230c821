/*
 * Shows one clan as three rows: description with buttons, facts with the clan's code, and four
 * tiles with numbers. The constructor arranges the rows once, and Show fills them from a clan.
 * Show also compares the clan with the player's own profile to decide which buttons appear. It
 * copes with a clan of which little more than tag, name and badge is known, and can be called
 * again with the full data.
 */
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>An overview of a clan: its description, who may join, and its results, with buttons for members to leave or change it.</summary>
public sealed class UIClanInfoItem : Column, IView<ClanInfoS>
{
    /// <summary>A clan with this many members is shown as full, whatever status the server sends.</summary>
    public const int MaxMembers = 50;

    /// <summary>
    /// Three rows and the two gaps between them: 106 + 72 + 118 + 2 * 12 = 320. A further row must
    /// be added here too.
    /// </summary>
    public const float FullHeight = WordsHeight + FactsHeight + TileHeight + 2 * RowGap;

    /// <summary>
    /// Limit for showing a description. The form in which founders type one has its own limit of
    /// 80.
    /// </summary>
    const int MaxDescriptionLength = 120;
    const float ButtonWidth = 116,
        WordsHeight = 106,
        FactsHeight = 72,
        RowGap = 12,
        TileHeight = 118,
        TileGap = 10,
        TileInset = 20,
        IconSide = 46,
        NumberHeight = 50,
        UnitHeight = 38;
    const float CodeWidth = 290,
        CodeInset = 22,
        CopySide = 42,
        FactsGap = 20;

    static readonly TextStyle number = Styles.Body with { Size = 42, Weight = FontWeight.Black };

    readonly Label description = new("", Styles.Body with { Size = 34 }) { Height = WordsHeight, Wrap = true };
    readonly Label facts = new("", Styles.Small) { MaxWidth = PopupPanel.ContentWidth - CodeWidth - FactsGap };
    /// <summary>
    /// What the copy icon and three insets leave of the button: 290 - 3 * 22 - 42 = 182.
    /// </summary>
    readonly Label code = new("", Styles.Body with { Weight = FontWeight.Black }) { Width = CodeWidth - 3 * CodeInset - CopySide, Height = FactsHeight };
    readonly Label members = new("", number),
        helps = new("", number),
        score = new("", number);
    readonly Caption helpsOfWeek = new("", Styles.Small),
        scoreOfMonth = new("", Styles.Small),
        cupScore = new("", Styles.Small);
    readonly RankMark cup = new(NumberHeight);
    readonly Row tiles;
    readonly KitIconButton edit = new(ButtonColour.Blue, "icons/edit") { Name = "EditClan" },
        leave = new(ButtonColour.Red, "icons/exit") { Name = "LeaveClan" };

    public UIClanInfoItem()
        : base(RowGap)
    {
        (Width, Height) = (PopupPanel.ContentWidth, FullHeight);
        // The tiles in the last row, with their gaps, take 138 + 170 + 224 + 178 + 3 * 10 = 740 in
        // width, so widening one means narrowing another or checking the space.
        Add(
            new Row(12) { Children = [description, edit, leave] },
            new Row(FactsGap)
            {
                Height = FactsHeight,
                Children =
                [
                    facts,
                    new Button("kit/row")
                    {
                        Name = "ClanCode",
                        Width = CodeWidth,
                        Height = FactsHeight,
                        WhenClicked = () => Links.CopyCode(code.Text[1..]),
                        Children =
                        [
                            new Row(CodeInset)
                            {
                                Anchor = Anchor.Fill,
                                Y = 4,
                                Children = [code, new KitIcon("icons/copy", CopySide)],
                            },
                        ],
                    },
                ],
            },
            tiles = new Row(TileGap)
            {
                Children =
                [
                    Tile(138, members, new Caption("clan.people", Styles.Small)),
                    Tile(170, helps, helpsOfWeek, "icons/heart"),
                    Tile(224, score, scoreOfMonth, "icons/leaderboard"),
                    Tile(178, cup, cupScore, "icons/eventcup"),
                ],
            }
        );
        leave.Clicked += () => ClanActions.Instance.Leave();
        // Needs no clan as an argument: the popup loads the player's own clan, and this button
        // shows only for that one.
        edit.Clicked += () => UIMainController.Open<UIClanEditPopup>();
    }

    public void Show(ClanInfoS clan)
    {
        var me = OwnProfile.Instance.Profile;
        bool isOwn = me.clantag == clan.clantag;
        (leave.Active, edit.Active) = (isOwn, isOwn && clan.foundertag == me.usertag);

        // Each visible button takes 116 from the description: 232 for the founder, 116 for other
        // members, nothing for outsiders. The buttons must therefore be switched before this line.
        description.Width = PopupPanel.ContentWidth - (leave.Active ? ButtonWidth : 0) - (edit.Active ? ButtonWidth : 0);
        description.Text = KitName.Sanitize(clan.desc, MaxDescriptionLength);
        // With 50 members the clan counts as full even if the server sends Open; with 49 the sent
        // status stands.
        int status = clan.member >= MaxMembers ? (int)ClanStatus.Full : clan.status;
        // Facts that do not apply are empty and are left out when joined, so a required level of 0
        // gives only status and country, with one separator.
        string[] all =
        [
            Language.Get($"clan.status_{status}"),
            clan.requiredlevel > 0 ? Language.Get("clan.levelfrom", clan.requiredlevel) : "",
            Language.GetCountryFullName(clan.location),
        ];
        // A clan opened from a profile has no level until the server has answered, and the other facts are unknown, too.
        bool isKnown = clan.level > 0;
        // Only the opacity changes, so the tiles stay active and their values are set below in
        // either case.
        tiles.Opacity = isKnown ? 1 : 0;
        facts.Text = isKnown ? string.Join("  ·  ", all.Where(static fact => fact != "")) : "";
        // The copy button drops the first character of this text, so the prefix must stay exactly
        // one character long.
        code.Text = $"#{clan.clantag}";
        members.Text = $"{clan.member}/{MaxMembers}";
        // Null means that the helps are unknown, so the total stays blank as well. A week with 0
        // helps is known and shows both numbers.
        helps.Text = clan.weeklyhelps == null ? "" : Language.FormatNumber(clan.totalhelps);
        helpsOfWeek.SetText(() => clan.weeklyhelps is { } given ? Language.Get("clan.weekhelps", given) : "");
        score.Text = Language.FormatNumber(clan.score);
        scoreOfMonth.SetText(() => Language.Get("clan.monthscore", Language.FormatNumber(clan.seasoncore)));
        cup.Show(clan.bestctrank);
        // Without a cup score, the tile shows a plain label instead of a score of 0.
        cupScore.SetText(() =>
            clan.bestctscore > 0 ? Language.Get("clan.bestscore", Language.FormatNumber(clan.bestctscore)) : Language.Get("Profile.BestCup")
        );
    }

    /// <param name="unit">Text below the number that says what the number means.</param>
    static Column Tile(float width, SceneObject value, Caption unit, string? icon = null)
    {
        float room = width - 2 * TileInset;
        // A label beside an icon gives up the icon's 46 and the row's gap of 6: a tile of 170 has
        // room for 130, which leaves 78 for the number. Other values, such as the rank mark, keep
        // their own size.
        if (value is Label label)
            (label.Width, label.Height) = (icon == null ? room : room - IconSide - 6, NumberHeight);
        (unit.Width, unit.Height) = (room, UnitHeight);
        return new(0)
        {
            Picture = App.Art.Get("kit/row"),
            Width = width,
            Height = TileHeight,
            Padding = new(TileInset, 10, TileInset, 18),
            Children = [new Row(6) { Children = icon == null ? [value] : [new KitIcon(icon, IconSide), value] }, unit],
        };
    }
}
