/*
 * Builds one framed story picture that starts hidden and pops in on request. The constructor
 * stacks the scene, the frame and a text panel from back to front. The owner decides when to call
 * Appear; until then Active stays false, which UIFirstLoadWindow reads as "not shown yet".
 */
using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Startup;

/// <summary>A framed picture of the story for newcomers, with a line of text.</summary>
sealed class StoryPicture : SceneObject
{
    public const float PictureWidth = 940,
        PictureHeight = 476;

    const float FrameWidth = 14,
        LineHeight = 92;

    readonly string sound;

    /// <param name="sound">Played when the picture appears.</param>
    /// <param name="things">What the picture shows, from back to front.</param>
    public StoryPicture(string textKey, string sound, params SceneObject[] things)
    {
        this.sound = sound;
        (Name, Width, Height, Active) = (textKey, PictureWidth, PictureHeight, false);
        // With Anchor.Fill, a negative size is an inset: the scene measures 926 by 462 inside the
        // 940 by 476 picture, and the frame added after it covers its edge.
        Add(
            new SceneObject("Scene")
            {
                Anchor = Anchor.Fill,
                Width = -FrameWidth,
                Height = -FrameWidth,
                ClipRadius = 30,
                Children = things,
            }
        );
        Add(new Image("kit/picture-frame") { Anchor = Anchor.Fill });
        Add(
            new Image("kit/panel-row")
            {
                Anchor = Anchor.Bottom,
                Y = 4,
                Width = PictureWidth - 90,
                Height = LineHeight,
                Children =
                [
                    new Caption(textKey, Styles.Body)
                    {
                        Anchor = Anchor.Fill,
                        Width = -60,
                        Height = -24,
                    },
                ],
            }
        );
    }

    public static Fairground CreateFair() => new() { Scale = .65f, Y = -170 };

    /// <summary>The landscape without the fair.</summary>
    public static Fairground CreateLandscape() => new(Fairground.Landscape) { Scale = .65f, Y = -50 };

    /// <summary>
    /// Active is set before the animations start, so a picture counts as shown while it is still
    /// fading in. Each call restarts from transparent at 1.2 times the size and plays the sound
    /// again.
    /// </summary>
    public void Appear(float seconds)
    {
        (Active, Opacity, Scale) = (true, 0, 1.2f);
        this.FadeTo(1, seconds);
        this.ScaleTo(1, seconds).Ease(Ease.OutBack);
        AudioManager.PlayUISound(sound);
    }
}
