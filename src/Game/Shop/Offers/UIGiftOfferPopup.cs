/*
 * Shows an offer's packs under a box that falls into place, with two groups of faces around it.
 * Layout builds the panel and must run before SetData calls ShowOffer, which fills in the texts
 * and packs. OpenWindow then starts the fall, and the animation's "land" event makes the faces
 * hop. A tap on the box plays its jump and starts the same hop.
 */
using Hopreel.Common.Gifts;

namespace Hopreel.Game.Shop.Offers;

/// <summary>Sells a box with gifts for the player and their whole clan. Faces around the box stand for the clan, and hop with joy.</summary>
public sealed class UIGiftOfferPopup : UIBaseSpecialOfferPopup
{
    /// <summary>
    /// Must be even and no larger than the number of faces in Faces.All: half of it, here 3, forms
    /// each group, and Hop indexes exactly this many children.
    /// </summary>
    const int FriendCount = 6;
    const float SceneHeight = 430,
        FriendSide = 128,
        ArcRadius = 450,
        ArcGap = 116,
        ArcY = 44,
        BoxScale = 1.15f,
        LightWidth = 620;

    const float HopHeight = 46,
        HopSeconds = .16f,
        SecondsBetweenHops = .07f;

    readonly Skeleton box = GiftPack.CreateBox("giftbox2_3");
    readonly ArcRow friends = new(-28)
    {
        Radius = ArcRadius,
        GroupSize = FriendCount / 2,
        GroupGap = ArcGap,
        Y = ArcY,
    };
    readonly Caption text = PopupPanel.Paragraph();
    readonly Column packs = new();
    PopupPanel panel = null!;

    public override void OpenWindow()
    {
        base.OpenWindow();
        box.Player.Play("fall");
        box.Player.Queue("idle", loop: true);
    }

    protected internal override void Layout()
    {
        (box.Anchor, box.Scale) = (Anchor.Bottom, BoxScale);
        box.Player.EventFired += signal =>
        {
            if (signal == "land")
                Hop();
        };
        foreach (string face in Faces.All.Take(FriendCount))
            friends.Add(new SceneObject { Size = new(FriendSide), Children = [new KitIcon(face, FriendSide)] });
        Show(
            panel = new PopupPanel
            {
                Gap = 28,
                Children =
                [
                    new Button
                    {
                        Name = "Box",
                        Width = PopupPanel.ContentWidth,
                        Height = SceneHeight,
                        Silent = true,
                        WhenClicked = Jump,
                        Children = [Sparkle.Rays(LightWidth), friends, box],
                    },
                    text,
                    packs,
                ],
            }
        );
    }

    protected override void ShowOffer(SpecialOffer offer, SpecialOfferSO look)
    {
        (panel.Ribbon.Title.Key, text.Key) = (look.titleTextKey, look.descriptionTextKey);
        // The window can be given another offer later, whose packs would otherwise be added below
        // the old ones.
        packs.DestroyChildren();
        foreach (var pack in offer.Packs)
            packs.Add(new SinglePackView(pack, CloseWindow));
    }

    void Jump()
    {
        AudioManager.PlayUISound("chestjump");
        box.Player.Play("jump", loop: false);
        box.Player.Queue("idle", loop: true);
        Hop();
    }

    /// <summary>
    /// Each face starts .07 s after the one before, so the sixth waits .35 s, rises for .16 s and
    /// is down again after .83 s in all.
    /// </summary>
    void Hop()
    {
        for (int i = 0; i < FriendCount; i++)
        {
            // Moves the picture inside its holder, so the holder keeps its place in the arc.
            // Stopping the old movement and resetting Y lets a new tap interrupt a hop without two
            // movements pulling at one face.
            var friend = friends.Children[i].Children[0];
            friend.KillTweens();
            friend.Y = 0;
            friend
                .MoveYTo(HopHeight, HopSeconds)
                .Ease(Ease.OutQuad)
                .Delay(i * SecondsBetweenHops)
                .OnComplete(() => friend.MoveYTo(0, HopSeconds * 2).Ease(Ease.OutBounce));
        }
    }
}
