/*
 * Builds the look of the profile popup. The elements that change with the player are fields,
 * created once with the popup, and Layout arranges them in a panel and connects the buttons. The
 * rows for clan and ribbons come from functions that other features supply, so this code depends
 * on neither feature.
 */
using Hopreel.Game.Social.Network;

namespace Hopreel.Game.Social.Players;

public sealed partial class UIUserProfilePopup
{
    const float OwnFaceSide = 150,
        ButtonHeight = 106;

    /// <summary>
    /// The rays are placed at FaceY, 186, and the local player's smaller face at X −175 and Y 146,
    /// while the panel itself is shifted by half a face, −125. A change of FaceSide therefore moves
    /// the panel and the smaller face too.
    /// </summary>
    const float FaceSide = 250,
        FaceY = 186,
        PencilSide = 76,
        PencilInset = 12,
        PencilRise = -34,
        RaysSide = 620,
        RaysTurn = 6;
    /// <summary>
    /// Three tiles and two gaps are 3 × 236 + 2 × 16 = 740 wide.
    /// </summary>
    const float TileWidth = 236,
        TileHeight = 158,
        TileGap = 16,
        IconSide = 62,
        CoverScale = .76f;

    /// <summary>
    /// Both cup marks get the same limit, so that the current and the best rank are shown by one
    /// rule.
    /// </summary>
    const int MaxShownRank = 500;

    /// <summary>
    /// Creates the row that shows a player's clan: an <see cref="IView{T}"/> that is given the player. The
    /// clans feature provides it; without that feature, the row is empty.
    /// </summary>
    public static readonly Supplied<Func<SceneObject>> Clan = new(fallback: () => new());

    /// <summary>
    /// Creates the list of achievements on the player's own profile. The ribbons feature provides it; without that feature, the list is empty.
    /// </summary>
    public static readonly Supplied<Func<SceneObject>> Ribbons = new(fallback: () => new());

    static readonly TextStyle number = Styles.Body with { Size = 42, Weight = FontWeight.Black };

    readonly PlayerIcon face = new(FaceSide);
    readonly KitIcon pencil = new("icons/edit", PencilSide)
    {
        Anchor = Anchor.Right,
        X = -PencilInset,
        Y = PencilRise,
    };
    /// <summary>
    /// Has to be set in the constructor, as it is read-only and Layout inserts it into the panel's
    /// frame.
    /// </summary>
    readonly Button portrait;

    readonly Label facts = new("", Styles.Body with { Size = 36 }) { Anchor = Anchor.Fill };
    readonly Grid details = new(columns: 3, TileGap);
    /// <summary>
    /// Shares one parent with the details and comes after them, so that it lies over the tiles.
    /// </summary>
    readonly ContentCover cover = new() { Scale = CoverScale };
    readonly Label stars = new("", number),
        wins = new("", number),
        threeStars = new("", number),
        score = new("", number);
    readonly RankMark cup = new(IconSide) { LastNumberedPlace = MaxShownRank },
        bestCup = new(IconSide) { LastNumberedPlace = MaxShownRank };
    /// <summary>
    /// The supplied functions are called once for each popup, while it is constructed. A function
    /// supplied later has no effect on a popup that already exists.
    /// </summary>
    readonly SceneObject clan = Clan.Value(),
        ribbons = Ribbons.Value();
    readonly Row ownButtons = new(24);
    readonly Row friendship = new() { Height = ButtonHeight };
    readonly KitSmallButton befriend = new(ButtonColour.Green, "Profile.Befriend", 400),
        unfriend = new(ButtonColour.Blue, "Profile.Part", 400);

    /// <summary>The local player, shown beside a friend.</summary>
    readonly PlayerAvatarUI me = new(OwnFaceSide)
    {
        Anchor = Anchor.Top,
        X = -FaceSide * .7f,
        Y = FaceY - 40,
    };
    /// <summary>
    /// Null until Layout has run, so nothing may use it earlier.
    /// </summary>
    PopupPanel panel = null!;

    protected internal override void Layout()
    {
        // Six tiles in three columns make two rows, and the height of "Details" below is reckoned
        // for just two: 2 × 158 + 16 = 332. A seventh tile would need more height there.
        details.Add(
            Tile("icons/stars", stars, "Profile.Stars"),
            Tile("icons/trophy", wins, "Profile.Wins"),
            Tile("icons/crown", threeStars, "Profile.ThreeStars"),
            Tile("icons/leaderboard", score, "Profile.AllScore"),
            Tile("icons/tournament", cup, "Profile.Cup"),
            Tile("icons/eventcup", bestCup, "Profile.BestCup")
        );
        ownButtons.Add(
            new KitSmallButton(ButtonColour.Green, "Profile.Rename", 340) { WhenClicked = UIUserInputWindow.AskForNick },
            new KitSmallButton(ButtonColour.Blue, "SettingsWindow.FBLogIn", 340) { WhenClicked = () => UIMainController.Open<UIGuestBookPopup>() }
        );

        friendship.Add(befriend, unfriend);

        panel = new PopupPanel
        {
            Y = -FaceSide / 2,
            Gap = 20,
            Padding = new(80, 116, 80, 76),
            Children =
            [
                new Button
                {
                    // The player is looked up at each tap, not when the button is built, so the
                    // copied tag belongs to whoever is shown then.
                    Name = "Tag",
                    Width = PopupPanel.ContentWidth,
                    Height = 56,
                    Children = [facts],
                    WhenClicked = () => Links.CopyCode(player.usertag),
                },
                clan,
                new SceneObject("Details")
                {
                    Width = PopupPanel.ContentWidth,
                    Height = 2 * TileHeight + TileGap,
                    Children = [details, cover],
                },
                ribbons,
                ownButtons,
                friendship,
            ],
        };
        // The player's picture is behind the ribbon with the name. The ribbon covers the lower part of the picture.
        panel.Frame.Insert(0, portrait);
        // Each insertion at 0 pushes the earlier ones forward. The final order from the back is
        // rays, local player, portrait, so the portrait covers part of the local player's face.
        panel.Frame.Insert(0, me);
        panel.Frame.Insert(
            0,
            new Image("kit/rays")
            {
                Anchor = Anchor.Top,
                Y = FaceY,
                Width = RaysSide,
                Height = RaysSide,
                Components = [new Turning(RaysTurn)],
            }
        );
        Show(panel);
        // Connected here because field initialisers cannot refer to instance methods. Befriending
        // starts at once, whereas parting goes through AskToUnfriend first.
        befriend.Clicked += () => Run(Befriend(isFriend: true));
        unfriend.Clicked += AskToUnfriend;
    }

    static Column Tile(string icon, SceneObject value, string textKey)
    {
        // Labels start out empty, so they get a fixed box. With icon and gap the row is 62 + 10 +
        // 120 = 192 wide, which fits the 208 left between the tile's paddings. Other elements keep
        // their own size.
        if (value is Label label)
            (label.Width, label.Height) = (120, 60);
        return new(2)
        {
            Picture = App.Art.Get("kit/row"),
            Width = TileWidth,
            Height = TileHeight,
            Padding = new(14, 14, 14, 22),
            Children =
            [
                new Row(10) { Children = [new KitIcon(icon, IconSide), value] },
                new Caption(textKey, Styles.Small) { Width = TileWidth - 40, Height = 40 },
            ],
        };
    }
}
