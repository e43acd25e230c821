using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>A clan at a glance: what it says of itself, whom it takes, and how it stands; with what the player may do there.</summary>
public sealed class UIClanInfoItem : Column, IView<ClanInfoS>
{
    /// <summary>Whatever a clan's record says, no clan takes more.</summary>
    public const int MostMembers = 50;

    public const float FullHeight = WordsHeight + FactsHeight + TileHeight + 2 * RowGap;

    const int LongestDescription = 120;
    const float ButtonWidth = 116, WordsHeight = 106, FactsHeight = 40, RowGap = 12, TileHeight = 98, TileGap = 10, IconSide = 54, NumberHeight = 40, UnitHeight = 28;

    static readonly TextStyle number = Styles.Body with { Size = 34, Weight = FontWeight.Black }, unit = Styles.Small with { Size = 23 };

    readonly Label description = new("", Styles.Body with { Size = 34 }) { Height = WordsHeight, Wrap = true };
    readonly Label facts = new("", Styles.Small) { Width = PopupPanel.ContentWidth, Height = FactsHeight };
    readonly Label members = new("", number), helps = new("", number), score = new("", number);
    readonly Caption helpsOfWeek = new("", unit);
    readonly RankMark cup = new(IconSide);
    readonly KitIconButton edit = new(ButtonColour.Blue, "icons/edit") { Name = "EditClan" }, leave = new(ButtonColour.Red, "icons/exit") { Name = "LeaveClan" };

    public UIClanInfoItem() : base(RowGap)
    {
        (Width, Height) = (PopupPanel.ContentWidth, FullHeight);
        Add(new Row(12) { Children = [description, edit, leave] }, facts, new Row(TileGap)
        {
            Children =
            [
                Tile("icons/friends", 158, members), Tile("icons/send-heart", 214, helps, helpsOfWeek),
                Tile("icons/leaderboard", 210, score, new Caption("clan.monthpoints", unit)), Tile("icons/tournament", 116, cup),
            ],
        });
        leave.Clicked += () => ClanDesk.Instance!.Leave();
        edit.Clicked += () => UIMainController.Open<UIClanEditPopup>();
    }

    public void Show(ClanInfoS clan)
    {
        var me = OwnProfile.Instance!.Profile;
        bool isOwn = me.clantag == clan.clantag;
        (leave.Active, edit.Active) = (isOwn, isOwn && clan.foundertag == me.usertag);

        description.Width = PopupPanel.ContentWidth - (leave.Active ? ButtonWidth : 0) - (edit.Active ? ButtonWidth : 0);
        description.Text = KitName.Plain(clan.desc, LongestDescription);
        facts.Text = string.Join("  ·  ", ((string[])
        [
            Language.Get($"clan.status_{(clan.member >= MostMembers ? (int)ClanStatus.Full : clan.status)}"),
            clan.requiredlevel > 0 ? Language.Get("clan.levelfrom", clan.requiredlevel) : "", Language.GetCountryFullName(clan.location), $"#{clan.clantag}",
        ]).Where(static fact => fact != ""));
        members.Text = $"{clan.member}/{MostMembers}";
        helps.Text = Language.Number(clan.totalhelps);
        helpsOfWeek.Say(() => Language.Get("clan.weekhelps", clan.weeklyhelps));
        score.Text = Language.Number(clan.seasoncore);
        cup.Show(clan.bestctrank);
    }

    /// <param name="values">The number, and what it says.</param>
    static Row Tile(string icon, float width, params ReadOnlySpan<SceneObject> values)
    {
        var column = new Column(-2);
        foreach (var value in values)
        {
            if (value is Label label) (label.Width, label.Height) = (width - IconSide - 40, label is Caption ? UnitHeight : NumberHeight);
            column.Add(value);
        }
        return new(6)
        {
            Picture = App.Art.Get("kit/row"), Width = width, Height = TileHeight, Padding = new(12, 8, 14, 14), Children = [new KitIcon(icon, IconSide), column],
        };
    }
}
