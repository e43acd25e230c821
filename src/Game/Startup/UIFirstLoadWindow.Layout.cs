/*
 * Builds the story window: two pages of three pictures, a tap area over the whole window, and a
 * row of buttons in front of it. Layout only creates and places things; the other half of the
 * class decides which page is active and when each picture appears. The two halves share the pages
 * array, the next button and the guest book icon. Layout must have run before a page is shown.
 */
using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Startup;

public sealed partial class UIFirstLoadWindow
{
    const float Gap = 56;

    readonly KitButton nextButton = new(ButtonColour.Orange, "Story.Next", 420);
    readonly RoundIcon guestBook = new("icons/guest-book", "LoadingScreen.SignIn") { Name = "GuestBook" };
    /// <summary>
    /// Empty until Layout fills it. ShowPage indexes it without a check, and the code that shows
    /// pictures casts each child of a page to StoryPicture, so nothing else may be added to a page.
    /// </summary>
    SceneObject[] pages = [];

    protected internal override void Layout()
    {
        // The order here is the order of the story: pages are turned by index, and the pictures of
        // a page appear in child order. The last page gets the "Story.End" text on the next
        // button.
        pages =
        [
            Page(
                new("Story.1", "train", new GiftTrain { Scale = 1.32f, Progress = 1 }),
                new("Story.2", "appear_objects", StoryPicture.CreateFair()),
                new("Story.3", "rabbitClick", StoryPicture.CreateLandscape(), Rabbit(-290), Rabbit(0), Rabbit(290))
            ),
            Page(
                new("Story.4", "machine_in", StoryPicture.CreateLandscape(), Sparkle.Rays(900), Machine(0)),
                new(
                    "Story.5",
                    "bear",
                    StoryPicture.CreateLandscape(),
                    Machine(190),
                    new Skeleton("bear", "idle")
                    {
                        X = -190,
                        Y = -150,
                        Scale = .8f,
                    }
                ),
                new(
                    "Story.6",
                    "star_win",
                    StoryPicture.CreateLandscape(),
                    Sparkle.Rays(900),
                    new Image("kit/button-orange")
                    {
                        Width = 420,
                        Height = 180,
                        Y = 40,
                        Children = [new Caption("Button.Play", Styles.Button with { Size = 64 }) { Y = 10 }],
                    },
                    new Skeleton("hand", "tap") { X = 130, Y = 0 }
                )
            ),
        ];
        // The opaque overlay and the fireflies are added first, so they lie behind the pages.
        Add(new ScreenOverlay { Colour = Styles.Backdrop.WithAlpha(255) }, Sparkle.Fireflies(1080, 1800, perSecond: 8));
        foreach (var page in pages)
            Add(page);
        // Lets a tap anywhere act like the next button. It is added after the pages and before the
        // row, so it covers the pictures but leaves the row's own buttons within reach.
        Add(
            new Button
            {
                Name = "Story",
                Anchor = Anchor.Fill,
                Silent = true,
                WhenClicked = OnClickNextButton,
            }
        );
        nextButton.Clicked += OnClickNextButton;
        guestBook.Clicked += () => UIMainController.Open<UITitleGuestBook>();
        Add(
            new Row(40)
            {
                Anchor = Anchor.Bottom,
                Y = 104,
                Children = [new KitSmallButton(ButtonColour.Blue, "Story.Skip", 330) { WhenClicked = CloseWindow }, nextButton, guestBook],
            }
        );
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .3f, closeSeconds: .4f);
    }

    // Every picture has its fixed place, even while it is hidden.
    static SceneObject Page(params StoryPicture[] pictures)
    {
        // Stacks the pictures around the middle of the page, 476 + 56 = 532 apart: the first at Y
        // 532, the second at 0, the third at -532. A fourth would go to -1064.
        for (int i = 0; i < pictures.Length; i++)
            pictures[i].Y = (1 - i) * (StoryPicture.PictureHeight + Gap);
        return new SceneObject("Page") { Y = 110, Children = pictures };
    }

    static Image Machine(float x) =>
        new("icons/slot-machine")
        {
            X = x,
            Y = 20,
            Width = 380,
            Height = 380,
        };

    static SceneObject Rabbit(float x)
    {
        var rabbit = new RabbitInHat { Scale = .7f };
        rabbit.StartIdling();
        return new SceneObject
        {
            X = x,
            Y = -140,
            Children =
            [
                new Image("icons/carrot")
                {
                    X = 80,
                    Y = 190,
                    Width = 150,
                    Height = 150,
                },
                rabbit,
            ],
        };
    }
}
