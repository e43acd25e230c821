/*
 * Stacks the layers of a photograph and fills them for one moment at a time. The constructor lays
 * out the fixed parts once. Show then sets the scenery, the title and the player's details,
 * Develop fades a white flash off the picture, and FinishDeveloping cuts that fade short before
 * the card is saved. UISysSharePopup reuses one card for its openings, so Show has to replace
 * whatever the last one left behind.
 */
using Hopreel.Common.Ui.Map;
using Hopreel.Game.Social.Players;
using SkiaSharp;

namespace Hopreel.Game.Social.Sharing;

/// <summary>A photograph of a great moment, with the player's face, name and level below it.</summary>
sealed class ShareCard : SceneObject
{
    const float SceneWidth = 636,
        SceneHeight = 598,
        SceneY = -32,
        TitleY = -104,
        DevelopSeconds = 1.1f;

    const float FootY = 84,
        FaceSide = 122,
        FaceX = 98,
        NameX = 176,
        NameWidth = 262,
        NameRise = 22,
        SignX = -36,
        SignWidth = 186;

    /// <summary>
    /// Both frames cover the same rectangle, one below the paper and one above it. The flash is
    /// thus clipped to the opening, and whitens the title too, but not the face and name.
    /// </summary>
    readonly SceneObject scene = CreateFrame("Scene"),
        light = CreateFrame("Light");
    readonly Label title = new("", Styles.Logo)
    {
        Anchor = Anchor.Top,
        Y = TitleY,
        Width = SceneWidth - 50,
        Height = 140,
    };
    readonly ScreenOverlay flash = new()
    {
        Touchable = false,
        Colour = SKColors.White,
        Opacity = 0,
    };
    readonly PlayerIcon face = new(FaceSide)
    {
        Anchor = Anchor.BottomLeft,
        X = FaceX,
        Y = FootY,
    };
    readonly KitName name = new(NameWidth, Styles.Body with { Size = 42, Weight = FontWeight.Black });
    readonly Label level = new("", Styles.Small with { Size = 34 })
    {
        Width = NameWidth,
        Height = 46,
        Align = Anchor.Left,
    };

    public ShareCard()
    {
        var paper = new Image("social/photo");
        Size = paper.Size;
        light.Add(flash);
        // With FootY at 84, the name is centred at 106 and the level at 62, evenly around the foot
        // line.
        foreach (var (line, rise) in ((Label, float)[])[(name, NameRise), (level, -NameRise)])
            (line.Anchor, line.Pivot, line.Position) = (Anchor.BottomLeft, new(0, .5f), new(NameX, FootY + rise));
        // The scene is behind the paper, which has an opening for it.
        Add(
            scene,
            paper,
            title,
            light,
            face,
            name,
            level,
            new Label("HOPREEL", Styles.Gold)
            {
                Anchor = Anchor.BottomRight,
                Pivot = new(1, .5f),
                X = SignX,
                Y = FootY,
                Width = SignWidth,
                Height = 60,
            }
        );
    }

    public void Show(SharingItem item, int number)
    {
        scene.DestroyChildren();
        scene.Add(new Fairground(item.scene));
        title.Text = Language.Get(item.title, Language.FormatNumber(number));
        var player = OwnProfile.Instance.Profile;
        face.Show(player);
        name.Show(player.DisplayName);
        level.Text = Language.Get("HUD.Level", GameController.Instance.Level);
    }

    /// <summary>Plays the flash, after which the picture slowly appears.</summary>
    public void Develop()
    {
        AudioManager.PlayUISound("shutter");
        flash.Opacity = 1;
        // InQuad starts slowly: halfway, after .55 seconds, the flash still has an opacity of .75.
        flash.FadeTo(0, DevelopSeconds).Ease(Ease.InQuad);
    }

    /// <summary>Ends the animation, and shows the player's name as others will see it.</summary>
    public void FinishDeveloping()
    {
        // Jumps to the end of the fade, so that a picture saved within the first 1.1 seconds has
        // no white veil.
        flash.KillTweens(complete: true);
        name.Show(OwnProfile.Instance.Profile.PublicName);
    }

    /// <summary>
    /// The pivot is the upper edge, so the frame reaches from 32 to 32 + 598 = 630 below the card's
    /// top.
    /// </summary>
    static SceneObject CreateFrame(string name) =>
        new(name)
        {
            Anchor = Anchor.Top,
            Pivot = new(.5f, 1),
            Y = SceneY,
            Width = SceneWidth,
            Height = SceneHeight,
            ClipRadius = 14,
        };
}
