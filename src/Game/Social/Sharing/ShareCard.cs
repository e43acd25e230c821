using Hopreel.Common.Ui.Map;
using Hopreel.Game.Social.Players;
using SkiaSharp;

namespace Hopreel.Game.Social.Sharing;

/// <summary>A photograph as the fair's photographer hands it out: what there was to see, and below it whom it happened to.</summary>
sealed class ShareCard : SceneObject
{
    const float SceneWidth = 636, SceneHeight = 598, SceneY = -32, TitleY = -104, Developing = 1.1f;

    const float FootY = 84, FaceSide = 122, FaceX = 98, NameX = 176, NameWidth = 262, NameRise = 22, SignX = -36, SignWidth = 186;

    readonly SceneObject scene = Framed("Scene"), light = Framed("Light");
    readonly Label title = new("", Styles.Logo) { Anchor = Anchor.Top, Y = TitleY, Width = SceneWidth - 50, Height = 140 };
    readonly Cover flash = new() { Touchable = false, Colour = SKColors.White, Opacity = 0 };
    readonly PlayerIcon face = new(FaceSide) { Anchor = Anchor.BottomLeft, X = FaceX, Y = FootY };
    readonly KitName name = new(NameWidth, Styles.Body with { Size = 42, Weight = FontWeight.Black });
    readonly Label level = new("", Styles.Small with { Size = 34 }) { Width = NameWidth, Height = 46, Align = Anchor.Left };

    public ShareCard()
    {
        var paper = new Image("social/photo");
        Size = paper.Size;
        light.Add(flash);
        foreach (var (line, rise) in ((Label, float)[])[(name, NameRise), (level, -NameRise)])
            (line.Anchor, line.Pivot, line.Position) = (Anchor.BottomLeft, new(0, .5f), new(NameX, FootY + rise));
        // The paper has a window for the scene.
        Add(scene, paper, title, light, face, name, level,
            new Label("HOPREEL", Styles.Gold) { Anchor = Anchor.BottomRight, Pivot = new(1, .5f), X = SignX, Y = FootY, Width = SignWidth, Height = 60 });
    }

    public void Show(SharingItem item, int number)
    {
        scene.DestroyChildren();
        scene.Add(new Fairground(item.scene));
        title.Text = Language.Get(item.title, Language.Number(number));
        var player = OwnProfile.Instance!.Profile;
        face.Show(player);
        name.Show(player.Called);
        level.Text = Language.Get("HUD.Level", GameController.Instance!.Level);
    }

    /// <summary>The flash goes off, and the picture comes out of the white.</summary>
    public void Develop()
    {
        AudioManager.PlayUISound("shutter");
        flash.Opacity = 1;
        flash.FadeTo(0, Developing).Ease(Ease.InQuad);
    }

    /// <summary>Makes it what others will see.</summary>
    public void FinishDeveloping()
    {
        flash.KillTweens(complete: true);
        name.Show(OwnProfile.Instance!.Profile.CalledByOthers);
    }

    static SceneObject Framed(string name) => new(name)
    {
        Anchor = Anchor.Top, Pivot = new(.5f, 1), Y = SceneY, Width = SceneWidth, Height = SceneHeight, ClipRadius = 14,
    };
}
