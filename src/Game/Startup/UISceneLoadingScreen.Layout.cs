using Hopreel.Common.Ui.Map;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Startup;

public sealed partial class UISceneLoadingScreen
{
    /// <summary>Beside the rabbit, over the play button.</summary>
    const float GuestX = 60, GuestY = 450, FaceSide = 150, FaceGap = 18, NameWidth = 330, SnowSeconds = .6f;

    /// <summary>On the grass beside the play button.</summary>
    const float BookX = 392, BookY = 236, BookScale = .29f;

    /// <summary>On the face of who has signed the guest book: it leads there.</summary>
    readonly Image accountMark = new("kit/button-round")
    {
        Anchor = Anchor.BottomRight, Position = new(-12, 16), Size = new(66), Active = false, Children = [new KitIcon("icons/profile", 44) { Y = 4 }],
    };

    readonly KitName guestName = new(NameWidth, Styles.Gold);
    Cover cover = null!;
    SceneObject scene = null!, logo = null!, status = null!;
    LoadingBar progressBar = null!;
    Label title = null!;
    Caption statusText = null!, hintText = null!;
    KitButton playButton = null!;
    Button guest = null!, guestBook = null!;
    RabbitInHat rabbit = null!;

    /// <summary>What its first picture needs; the rest may come while it is looked at.</summary>
    public static string[] Pictures =>
    [
        "world/loading-backdrop", "world/logo-frame", "world/air-balloon", "world/bird-1", "world/bird-2", "world/bird-3", "kit/bar-trough",
        "kit/bar-gold", "icons/carrot", "kit/button-orange", "kit/button-orange-pressed", .. App.Art.NamesIn("characters/rabbit"),
        .. MapDressing.Current is { } season ? season.loading.Select(picture => picture.name).Append(season.falls).Where(name => name != "") : [],
    ];

    protected internal override void Layout()
    {
        Add(cover = new Cover { Colour = Styles.Dusk.WithAlpha(255) });
        Add(scene = new SceneObject("Scene")
        {
            Anchor = Anchor.Fill, Components = [new Dressing(season => season.loading, () => SnowSeconds)],
            Children =
            [
                // In wide windows it grows from below the logo, so that the moon stays in sight.
                new FadesAsOne("Backdrop")
                {
                    Y = 420, Children = [new Image("world/loading-backdrop") { Pivot = new(.5f, .675f), Components = [new FillsWindow()] }],
                },
                new SceneObject("Sky")
                {
                    X = 425, Y = 296, Scale = .6f,
                    Children = [new RandomSceneObject { Components = [new Bobbing { Reach = 24, Seconds = 9 }], Children = [new Image("world/air-balloon"), new Bird { ScaleX = -1 }] }],
                },
                rabbit = new RabbitInHat { X = -360, Y = -625, Scale = .69f },
                logo = new Image("world/logo-frame") { Anchor = Anchor.Top, Y = LogoY, Children = [title = new Label("HOPREEL", Styles.Logo) { Y = -44 }] },
                status = new SceneObject("Status")
                {
                    Anchor = Anchor.BottomWide, Y = 250,
                    Children =
                    [
                        statusText = new Caption("LoadingScreen.Loading...", Styles.SmallButton) { Y = 84 },
                        progressBar = new LoadingBar(),
                        hintText = new Caption("", Styles.Tag with { Size = 34 }) { Y = -104, Width = 900, Wrap = true },
                    ],
                },
                new UIGameVersionText { Anchor = Anchor.Bottom, Y = 40 },
                guest = Greeting(),
                guestBook = GuestBook(),
                playButton = new KitButton(ButtonColour.Orange, "Button.Play", 460)
                {
                    Anchor = Anchor.Bottom, Y = 250, Height = 200, Active = false, WhenClicked = OnClickPlayButton,
                },
            ],
        });
        playButton.Word.Style = Styles.Button with { Size = 76, Outline = 8 };
        rabbit.AnswerTaps();
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .3f, closeSeconds: .45f);
    }

    /// <summary>Who comes back is greeted by his name.</summary>
    Button Greeting()
    {
        var face = new PlayerAvatarUI(FaceSide) { Shown = _ => ShowName() };
        face.Add(accountMark);
        var words = new Caption($"LoadingScreen.Welcome.{DateTimeUtils.GetTimeOfDay()}", Styles.SmallButton) { Width = NameWidth, Align = Anchor.Left };
        return new()
        {
            Name = "Account", Anchor = Anchor.Bottom, X = GuestX, Y = GuestY, Size = new(FaceSide + FaceGap + NameWidth, FaceSide), Active = false, Touchable = false,
            Children = [new Row(FaceGap) { Children = [face, new Column { Children = [words, guestName] }] }], WhenClicked = OpenGuestBook,
        };
    }

    static Button GuestBook() => new()
    {
        Name = "GuestBook", Anchor = Anchor.Bottom, X = BookX, Y = BookY, Size = new(230, 170), Active = false, WhenClicked = OpenGuestBook,
        Children =
        [
            new Image("social/guest-book") { Y = 26, Scale = BookScale, Children = [new Image("social/quill") { X = 120, Y = 80 }] },
            new Plate("SettingsWindow.FBLogIn") { Y = -54, Width = 214 },
        ],
    };

    static void OpenGuestBook() => UIMainController.Open<UITitleGuestBook>();
}
