/*
 * Shows one clan as a list row and passes taps on to UIClanInfoPopup or ClanActions. Show must run
 * before the first tap, because both handlers use the clan that it stores.
 */
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>A row for a clan, with a button to join it. A tap on the row opens the clan's window.</summary>
public sealed class UISearchClanItem : Button, IView<ClanInfoS>
{
    const float RowHeight = 132,
        BadgeSide = 96,
        JoinWidth = 220,
        WordsWidth = 324;

    readonly KitRow strip = new(PopupPanel.ContentWidth, RowHeight) { Gap = 16 };
    readonly ClanBadge badge = new(BadgeSide);
    readonly KitName name = new(WordsWidth, Styles.Body with { Size = 38 }),
        about = new(WordsWidth, Styles.Small);
    readonly KitSmallButton join = new(ButtonColour.Green, "clan.join", JoinWidth);
    ClanInfoS? clan;

    public UISearchClanItem()
    {
        (Width, Height) = (strip.Width, strip.Height);
        strip.Add(badge, new Column(-2) { Children = [name, about] }, join);
        Add(strip);
        // The handlers read the field when tapped, so a row that is filled again acts on its
        // latest clan.
        Clicked += () => UIClanInfoPopup.Open(clan!);
        join.Clicked += () => ClanActions.Instance.Join(clan!);
    }

    public void Show(ClanInfoS data)
    {
        clan = data;
        Name = clan.clantag;
        badge.Show(clan.badge);
        name.Show(clan.name);
        string facts = $"#{clan.clantag} · {clan.member}/{UIClanInfoItem.MaxMembers}";
        // A required level of 0 adds nothing. With 12, the level text follows the tag and the
        // member count.
        about.Show(clan.requiredlevel > 0 ? $"{facts} · {Language.Get("clan.levelfrom", clan.requiredlevel)}" : facts);
        strip.IsHighlighted = clan.IsMine;
        join.Active = !clan.IsMine;
        // A refusal only clears IsPayable; the button is inactive just for the player's own clan.
        join.IsPayable = ClanActions.GetJoinRefusal(clan) == null;
    }
}
