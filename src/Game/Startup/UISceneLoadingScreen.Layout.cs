/*
 * Builds the loading window: a cover, and in front of it one scene object that holds everything
 * else. Layout stores the parts that change later in fields, and the other half of the class
 * drives them: Prepare hides the scene and resets the bar, ShowScene reveals it, ShowPlayButton
 * swaps the status texts for the play button and greeting, and OnUpdate animates them. Pictures
 * names what has to be loaded before the scene is shown, including those of the current season, if
 * there is one.
 */
using Hopreel.Common.Ui.Map;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Startup;

public sealed partial class UISceneLoadingScreen
{
    /// <summary>Position of the greeting: beside the rabbit, above the play button.</summary>
    const float GreetingX = 110,
        GreetingY = 443;

    const float FaceSide = 150,
        FaceGap = 18,
        NameWidth = 430,
        SnowSeconds = .6f;

    /// <summary>Position and size of the icon of the guest book (the game's own accounts), beside the play button.</summary>
    const float BookX = 378,
        BookY = 288,
        BookScale = 1.25f;

    /// <summary>
    /// A small guest book on the player's picture, shown if the player has signed the guest book. A tap on the picture opens the guest book.
    /// </summary>
    readonly KitIcon bookMark = new("icons/guest-book", 76)
    {
        Anchor = Anchor.BottomLeft,
        Position = new(20, 22),
        Active = false,
    };

    /// <summary>
    /// ShowName fills this with the profile's nick or, if that is empty, the name of the signed-in
    /// user, and hides it if both are empty.
    /// </summary>
    readonly KitName guestName = new(NameWidth, Styles.Gold);
    ScreenOverlay cover = null!;
    /// <summary>
    /// Assigned in Layout, like the other fields marked null!. Prepare, OnUpdate and CloseWindow
    /// use these fields without a check, so Layout has to run before them.
    /// </summary>
    SceneObject scene = null!,
        logo = null!,
        status = null!;
    LoadingBar progressBar = null!;
    Label title = null!;
    Caption statusText = null!,
        hintText = null!;
    /// <summary>
    /// Its Active flag is also state: OpenGuestBook and OfferGuestBook read it to tell whether the
    /// player can still choose. Hiding the button therefore also withdraws the guest book icon and
    /// blocks taps on the greeting.
    /// </summary>
    KitButton playButton = null!;
    Button greeting = null!;
    RoundIcon guestBook = null!;
    RabbitInHat rabbit = null!;

    /// <summary>The pictures that the window needs when it appears. All others can be loaded while it is open.</summary>
    public static string[] Pictures =>
        [
            "world/loading-backdrop",
            "world/logo-frame",
            "world/air-balloon",
            "world/bird-1",
            "world/bird-2",
            "world/bird-3",
            "kit/bar-trough",
            "kit/bar-gold",
            "icons/carrot",
            "kit/button-orange",
            "kit/button-orange-pressed",
            .. App.Art.NamesIn("characters/rabbit"),
            .. MapDressing.Current is { } season ? season.loading.Select(picture => picture.name).Append(season.falls).Where(name => name != "") : [],
        ];

    protected internal override void Layout()
    {
        // Kept outside the scene, so that it goes on hiding the game while the scene is inactive,
        // fading in or being enlarged. DrawsBehind changes only the alpha of this overlay.
        Add(cover = new ScreenOverlay { Colour = Styles.Backdrop.WithAlpha(255) });
        // One parent for all contents, because OnUpdate sets the opacity and scale of the whole
        // group on this object.
        Add(
            scene = new SceneObject("Scene")
            {
                Anchor = Anchor.Fill,
                Components = [new SeasonalOrnaments(season => season.loading, () => SnowSeconds)],
                Children =
                [
                    // In wide windows, the backdrop is enlarged from a point below the logo, so that the moon stays in view.
                    new FadeGroup("Backdrop")
                    {
                        // Matches the pivot's height in the picture: .675 of the way up lands at
                        // this Y, and that point stays put when FillsWindow enlarges the image.
                        Y = 420,
                        Children = [new Image("world/loading-backdrop") { Pivot = new(.5f, .675f), Components = [new FillsWindow()] }],
                    },
                    new SceneObject("Sky")
                    {
                        X = 425,
                        Y = 296,
                        Scale = .6f,
                        Children =
                        [
                            new RandomSceneObject
                            {
                                // The bobbing belongs to the parent, so it moves whichever child
                                // is shown, while the bird keeps its own ScaleX of -1, which
                                // mirrors it.
                                Components = [new Bobbing { Reach = 24, Seconds = 9 }],
                                Children = [new Image("world/air-balloon"), new Bird { ScaleX = -1 }],
                            },
                        ],
                    },
                    rabbit = new RabbitInHat
                    {
                        X = -360,
                        Y = -625,
                        Scale = .69f,
                    },
                    logo = new Image("world/logo-frame")
                    {
                        Anchor = Anchor.Top,
                        Y = LogoY,
                        Children = [title = new Label("HOPREEL", Styles.Logo) { Y = -44 }],
                    },
                    status = new SceneObject("Status")
                    {
                        Anchor = Anchor.BottomWide,
                        Y = 250,
                        Children =
                        [
                            statusText = new Caption("LoadingScreen.Loading...", Styles.SmallButton) { Y = 84 },
                            progressBar = new LoadingBar(),
                            hintText = new Caption("", Styles.Tag with { Size = 34 })
                            {
                                Y = -104,
                                Width = 900,
                                Wrap = true,
                            },
                        ],
                    },
                    new UIGameVersionText { Anchor = Anchor.Bottom, Y = 40 },
                    greeting = Greeting(),
                    guestBook = new RoundIcon("icons/guest-book", "LoadingScreen.SignIn")
                    {
                        Name = "GuestBook",
                        Anchor = Anchor.Bottom,
                        X = BookX,
                        Y = BookY,
                        WhenClicked = OpenGuestBook,
                    },
                    playButton = new KitButton(ButtonColour.Orange, "Button.Play", 460)
                    {
                        Anchor = Anchor.Bottom,
                        Y = 250,
                        Height = 200,
                        Active = false,
                        WhenClicked = OnClickPlayButton,
                    },
                ],
            }
        );
        // Replaces the style of the button's text, since this button is 200 high and needs larger
        // letters.
        playButton.Word.Style = Styles.Button with { Size = 76, Outline = 8 };
        rabbit.JumpWhenTapped();
        // OnUpdate derives the scene's enlargement from the window's opacity, so this fade also
        // sets the pace of the zoom: at opacity .5 the scale is 1 + .5 * .4 = 1.2.
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .3f, closeSeconds: .45f);
    }

    /// <summary>Creates the greeting for returning players, with their picture and name.</summary>
    Button Greeting()
    {
        // The name is refreshed whenever the avatar reports a change, so a profile that arrives
        // while the greeting is visible still updates the text.
        var face = new PlayerAvatarUI(FaceSide) { WhenChanged = _ => ShowName() };
        face.Add(bookMark);
        // The time of day is read once, when the layout is built, and the text keeps that greeting
        // even if the window is shown again later.
        var words = new Caption($"LoadingScreen.Welcome.{DateTimeUtils.GetTimeOfDay()}", Styles.SmallButton) { Width = NameWidth, Align = Anchor.Left };
        // The tap area is 150 + 18 + 430 = 598 wide and 150 high, the size of picture, gap and
        // name together. It starts untouchable, in step with hasSigned being false and bookMark
        // being hidden; OfferGuestBook flips all three at once, so their starting values must
        // agree.
        return new()
        {
            Name = "Greeting",
            Anchor = Anchor.Bottom,
            X = GreetingX,
            Y = GreetingY,
            Size = new(FaceSide + FaceGap + NameWidth, FaceSide),
            Touchable = false,
            Children = [new Row(FaceGap) { Children = [face, new Column { Children = [words, guestName] }] }],
            WhenClicked = OpenGuestBook,
        };
    }
}
