using System.Globalization;
using Hopreel.Game.Shop.Bank;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>A form with which the player founds a clan or changes their own.</summary>
public sealed class UIClanCreateModifyTab : Column
{
    const int MinNameLength = 4,
        MaxNameLength = 20,
        MaxDescriptionLength = 80;
    const float BadgeSide = 216,
        FieldWidth = 500,
        ChoiceWidth = 430,
        WordWidth = 290,
        PriceIconSide = 64;

    /// <summary>The choices of who may join the clan. "By invitation" is missing, because a founder cannot admit players to such a clan yet.</summary>
    static readonly ClanStatus[] statuses = [ClanStatus.Open, ClanStatus.Closed];

    static readonly int[] levels = [0, 15, 20, 25, 30, 40, 50];

    static readonly TextStyle unaffordable = Styles.InRed(Styles.Gold);

    readonly ClanBadge badge = new(BadgeSide);
    readonly KitField name = new(FieldWidth, "clan.name")
    {
        Name = "ClanName",
        MaxLength = MaxNameLength,
        ValidateCharacter = NameRules.Check,
    };
    readonly KitField description = new(FieldWidth, "clan.description")
    {
        Name = "ClanDescription",
        MaxLength = MaxDescriptionLength,
        ValidateCharacter = NameRules.Check,
    };
    readonly KitDropDown status = new(ChoiceWidth) { Name = "Status" },
        level = new(ChoiceWidth) { Name = "Level" },
        country = new(ChoiceWidth) { Name = "Country" };
    readonly KitButton startFounding = new(ButtonColour.Orange, "clan.found", 420),
        change = new(ButtonColour.Green, "clan.save", 420);
    readonly Label price = new("", Styles.Gold);
    readonly Row priceRow;
    ISOCountryCode[] countries = [];

    /// <summary>The tag of the clan that the player changes. Empty for a new clan, which gets its tag from the server.</summary>
    string clantag = "";

    public UIClanCreateModifyTab()
        : base(gap: 22)
    {
        Width = PopupPanel.ContentWidth;
        var pencil = new KitIcon("icons/edit", 70)
        {
            Anchor = Anchor.BottomRight,
            X = -22,
            Y = 26,
        };
        var shield = new Button
        {
            Name = "Badge",
            Width = BadgeSide,
            Height = BadgeSide,
            Children = [badge, pencil],
        };
        shield.Clicked += () => PopClanBadgeSelect.Ask(Badge, ShowBadge);
        Add(
            new Row(24) { Children = [shield, new Column(22) { Children = [name, description] }] },
            Choice("clan.whojoins", status),
            Choice("clan.fromlevel", level),
            Choice("clan.country", country),
            priceRow = new Row(14) { Children = [new KitIcon("icons/coins", PriceIconSide), price] },
            startFounding,
            change
        );
        name.Changed += _ => Edited.Raise();
        name.Submitted += _ => description.Focus();
        // Enter only ends the typing and does not found the clan, because more choices follow below and a clan is expensive.
        description.Submitted += _ => description.EndEditing();
        startFounding.Clicked += () =>
        {
            if (Read() is { } clan)
                Run(StartFounding(clan));
        };
        change.Clicked += () =>
        {
            if (Read() is { } clan)
                ClanActions.Instance.Change(clan, () => Changed.Raise());
        };
    }

    /// <summary>Raised when the player's clan was changed on the server.</summary>
    public event Action? Changed;

    /// <summary>Raised when the badge or the name in the form changes.</summary>
    public event Action? Edited;

    public string Badge { get; private set; } = "";

    /// <summary>The name as others will see it.</summary>
    public string ClanName => KitName.Sanitize(NameRules.Correct(name.Text));

    static OwnProfile Own => OwnProfile.Instance;

    static int Price => GameController.Instance.GameSettings.ClanCreatePrice;

    /// <summary>The clan as entered in the form, which may lack a name.</summary>
    public ClanInfoS Entered =>
        new()
        {
            clantag = clantag,
            name = ClanName,
            desc = NameRules.Correct(description.Text),
            badge = Badge,
            requiredlevel = levels[level.Selected],
            status = (int)statuses[status.Selected],
            location = (int)countries[country.Selected],
            foundertag = Own.Profile.usertag,
        };

    /// <param name="clan">The player's own clan, or what they have already entered for a new one. Null for an empty form.</param>
    public void Show(ClanInfoS? clan)
    {
        clantag = clan?.clantag ?? "";
        countries =
        [
            .. Enum.GetValues<ISOCountryCode>()
                .OrderBy(static code => Language.GetSortKey(Language.GetCountryFullName((int)code)), StringComparer.OrdinalIgnoreCase),
        ];
        status.Options = [.. statuses.Select(static choice => Language.Get($"clan.status_{(int)choice}"))];
        level.Options = [.. levels.Select(static from => from == 0 ? Language.Get("clan.anylevel") : Language.Get("HUD.Level", from))];
        country.Options = [.. countries.Select(static code => Language.GetCountryFullName((int)code))];

        (name.Text, description.Text) = (clan?.name ?? "", clan?.desc ?? "");
        // A full clan is shown as open, because the form has no choice for it.
        status.Selected = (ClanStatus)(clan?.status ?? 0) is ClanStatus.Open or ClanStatus.Full ? 0 : 1;
        level.Selected = Math.Max(0, Array.FindLastIndex(levels, from => from <= clan?.requiredlevel));
        country.Selected = Math.Max(0, Array.IndexOf(countries, (ISOCountryCode)(clan?.location ?? Own.Profile.country)));
        price.Text = Language.FormatNumber(Price);
        ShowBadge(clan?.badge ?? ClanBadge.CreateRandom());
        startFounding.Active = priceRow.Active = clantag == "";
        change.Active = clantag != "";
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        startFounding.IsPayable = ClanActions.CanPayForFounding;
        price.Style = startFounding.IsPayable ? Styles.Gold : unaffordable;
    }

    static Row Choice(string textKey, SceneObject choice) =>
        new(20)
        {
            Children =
            [
                new Caption(textKey)
                {
                    Width = WordWidth,
                    Height = 60,
                    Align = Anchor.Left,
                },
                choice,
            ],
        };

    void ShowBadge(string chosen)
    {
        badge.Show(Badge = chosen);
        Edited.Raise();
    }

    // Returns the clan as entered in the form. If the name is too short, tells the player and returns null.
    ClanInfoS? Read()
    {
        if (new StringInfo(ClanName).LengthInTextElements < MinNameLength)
        {
            UIInformationWindowPopup.Tell(ClanName == "" ? "clan.namecantnull" : "clan.nameshort");
            return null;
        }
        return Entered;
    }

    // Players without enough coins can buy some first. Coins that are still flying to their counter count, too.
    IEnumerator<Wait> StartFounding(ClanInfoS clan)
    {
        GameController.Instance.GiveFlyingRewards(Goods.Coins);
        if (!ClanActions.CanPayForFounding)
        {
            int below = UIMainController.Instance.WindowCountInQueue();
            UIBankShopPopup.OpenAtCoins(new("MapScene", "ClanCreate"));
            yield return Wait.Until(() => UIMainController.Instance.WindowCountInQueue() <= below);
            GameController.Instance.GiveFlyingRewards(Goods.Coins);
            if (!ClanActions.CanPayForFounding)
                yield break;
        }
        UIUserInputWindow.AskForNameBefore("Clan", _ =>
            CoinPurchase.Begin(ClanActions.FoundingPriceDue, clan.name, () => ClanActions.Instance.StartFounding(clan))
        );
    }
}
