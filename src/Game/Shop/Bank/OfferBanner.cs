/*
 * Builds one page of the shop's rotating offers. The constructor creates all parts once, from the
 * offer and its look in SpecialOfferSO, and stacks them from back to front: the clipped scene with
 * its curtains, the stage, a button over the full area, then the words, discount and time. After
 * that, only the countdown and the visibility follow the offer, which both read anew.
 */
using Hopreel.Common.Ui.Map;
using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Shop.Bank;

/// <summary>
/// A small banner for an offer: the offer's scene, and its name on the curtain beside the scene. Visible until the offer ends or is sold out. A tap opens the
/// offer.
/// </summary>
sealed class OfferBanner : SceneObject
{
    const float BannerHeight = 198,
        Edge = 12,
        EdgeRadius = 34;

    /// <summary>
    /// The scene sits left of the centre, between a narrow left curtain and a wide right one that
    /// serves as background for the words.
    /// </summary>
    const float SceneX = -150,
        SceneScale = .62f,
        LeftCurtain = .14f,
        RightCurtain = .84f;

    const float WordsX = -178,
        WordsWidth = 264,
        TitleHeight = 66,
        BurstSide = 100,
        PlateX = 190;

    readonly SpecialOffer offer;

    /// <summary>
    /// The offer must have a look in SpecialOfferSO, because its fields are read without a null
    /// check. OfferBanners takes its own size from the first banner, so all banners need the same
    /// size.
    /// </summary>
    public OfferBanner(SpecialOffer offer)
    {
        this.offer = offer;
        (Width, Height) = (PopupPanel.ContentWidth, BannerHeight);
        var look = SpecialOfferSO.Of(offer)!;
        string curtain = $"offers/curtain-{look.curtain}";
        // The negative sizes inset the house by Edge on each side, so its height is 198 - 2 * 12 =
        // 174. The negative ScaleX mirrors the right curtain, which therefore extends inwards from
        // the right edge.
        Add(
            new SceneObject("House")
            {
                Anchor = Anchor.Fill,
                Width = -2 * Edge,
                Height = -2 * Edge,
                ClipRadius = EdgeRadius,
                Children =
                [
                    new Fairground(look.scene) { X = SceneX, Scale = SceneScale },
                    new Image(curtain)
                    {
                        Anchor = Anchor.TopLeft,
                        Pivot = new(0, 1),
                        ScaleX = LeftCurtain,
                    },
                    new Image(curtain)
                    {
                        Anchor = Anchor.TopRight,
                        Pivot = new(0, 1),
                        ScaleX = -RightCurtain,
                    },
                ],
            },
            new Image("offers/stage") { Anchor = Anchor.Fill },
            // The button is in front of the scene's characters, so that a tap on a character also opens the offer.
            new Button
            {
                Name = $"Banner {offer.Id}",
                Anchor = Anchor.Fill,
                WhenClicked = Open,
            },
            new Column(gap: 4)
            {
                Anchor = Anchor.Right,
                X = WordsX,
                Children =
                [
                    new Caption(look.titleTextKey, Styles.Gold) { Width = WordsWidth, Height = TitleHeight },
                    new KitSmallButton(ButtonColour.Blue, "Offer.Look", 220) { WhenClicked = Open },
                ],
            }
        );
        if (offer.Percent > 0)
            Add(
                new Burst($"−{offer.Percent}%", BurstSide)
                {
                    Anchor = Anchor.TopLeft,
                    X = 56,
                    Y = -48,
                }
            );
        // Null means that the offer has no time limit, so it gets no plate.
        if (offer.SecondsLeft != null)
        {
            var time = new Plate
            {
                Anchor = Anchor.BottomLeft,
                X = PlateX,
                Y = 36,
            };
            time.Words.AddComponent(new Countdown(() => offer.SecondsLeft));
            Add(time);
        }
    }

    protected override void OnUpdate() => Active = offer.IsAvailable;

    void Open() => SpecialOffersController.Instance.ShowSpecialOffer(offer);
}
