/*
 * Builds a layered stage in the constructor, then fills it per offer: Show puts in the scene and
 * curtain pictures and leaves the curtain closed, Open draws it aside, and Close draws it back.
 * Show has to come first, because the constructor sets no scene or curtain pictures. All curtain
 * movement goes through Draw, which takes the horizontal scale of each half.
 */
using Hopreel.Common.Ui.Map;
using Hopreel.Common.Ui.Map.Habits;

namespace Hopreel.Game.Shop.Offers;

/// <summary>A small stage for an offer. The curtain opens on a scene of the fair (the map), and closes when the offer ends.</summary>
sealed class OfferStage : SceneObject
{
    public const float CurtainSeconds = .7f;

    /// <summary>
    /// CoveredWhenOpen is a scale: at .2, each half still shows a fifth of its full width at its
    /// side.
    /// </summary>
    const float StageHeight = 420,
        Edge = 12,
        EdgeRadius = 34,
        CoveredWhenOpen = .2f;

    readonly SceneObject scene = new("Scene") { Anchor = Anchor.Fill };
    /// <summary>
    /// Both halves pivot on their left edge, so the right one hangs outside the stage until Draw
    /// mirrors it with a negative scale.
    /// </summary>
    readonly Image left = new() { Anchor = Anchor.TopLeft, Pivot = new(0, 1) },
        right = new() { Anchor = Anchor.TopRight, Pivot = new(0, 1) };
    readonly Image pelmet = new() { Anchor = Anchor.Top, Pivot = new(.5f, 1) };

    public OfferStage()
    {
        (Width, Height) = (PopupPanel.ContentWidth, StageHeight);
        // With the fill anchor, the negative sizes inset the house by Edge on each side, inside
        // the frame picture added after it.
        Add(
            new SceneObject("House")
            {
                Anchor = Anchor.Fill,
                Width = -2 * Edge,
                Height = -2 * Edge,
                ClipRadius = EdgeRadius,
                Children = [scene, left, right, pelmet],
            }
        );
        Add(new Image("offers/stage") { Anchor = Anchor.Fill });
    }

    public void Show(SpecialOfferSO look)
    {
        scene.DestroyChildren();
        scene.Add(new Fairground(look.scene));
        left.Picture = right.Picture = App.Art.Get($"offers/curtain-{look.curtain}");
        pelmet.Picture = App.Art.Get($"offers/pelmet-{look.curtain}");
        foreach (var cloth in (Image[])[left, right, pelmet])
            cloth.SetNativeSize();
        Draw(1);
    }

    /// <summary>Opens the curtain. Then the characters on the stage greet the player.</summary>
    public void Open()
    {
        Tweens
            .Value(1, CoveredWhenOpen, CurtainSeconds, Draw, this)
            .Ease(Ease.InOutSine)
            .OnComplete(() =>
            {
                foreach (var friend in scene.GetAllInChildren<FairCharacter>())
                    friend.Act();
            });
    }

    /// <summary>
    /// Starts from the open position, whatever the current one.
    /// </summary>
    public void Close() => Tweens.Value(CoveredWhenOpen, 1, CurtainSeconds, Draw, this).Ease(Ease.OutBounce);

    void Draw(float covered) => (left.ScaleX, right.ScaleX) = (covered, -covered);
}
