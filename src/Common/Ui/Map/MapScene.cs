using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Habits;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Common.Ui.Map.Travel;

namespace Hopreel.Common.Ui.Map;

/// <summary>Builds the map: the fair where the player is, with the slot machine's booth in the middle.</summary>
public static class MapScene
{
    const int BulbsASide = 6;
    const float BulbX = 184,
        TopBulbY = 110,
        BulbGap = 42;

    public static SceneObject Build()
    {
        var area = AreaController.GetCurrentAreaData();
        if (!area.Layers.Exists(picture => picture.name == AreaData.Booth))
        {
            App.Log.Error($"the fair \"{area.Name}\" has no \"{AreaData.Booth}\" in {area.layers}.json, so the first fair is shown instead");
            area = AreaSettings.Current.Fairs[0];
        }
        AudioManager.Instance?.SetAmbience(area.sound);
        var ground = new Fairground(area.Layers);
        var booth = Booth();
        var hand = booth.Add(
            new HelpingHand(() => GameController.Instance.GetSpinCount() == 0)
            {
                X = 92,
                Y = -92,
                Rotation = 66,
            }
        );
        var place = ground.Find(AreaData.Booth) ?? ground;
        place.Add(booth);
        foreach (var thing in MapParts.All.BoothObjects)
            place.Add(thing);
        ground.Find("world/notice-board")?.Add(new NoticeBoard());
        foreach (var thing in MapParts.All.ForegroundObjects)
            ground.AddInFront(thing);
        var near = ground.Add(new SceneObject("Near") { Anchor = Anchor.Fill });
        // Puts shooting stars, fireworks and the rainbow behind the balloon. If there is no balloon, puts them right in front of the picture of the sky, which
        // is the first one.
        ground.Insert(ground.Find("world/air-balloon")?.SiblingIndex ?? 1, new Sky(near, area.sights));
        ground.Insert(ground.Find("world/air-balloon")?.SiblingIndex ?? 1, new Rainbow(520) { Y = -20 });
        if (area.fireflies > 0)
            ground.Add(Sparkle.Fireflies(1300, 700, area.fireflies)).Y = -420;
        if (area.falls != "")
            ground.Add(Sparkle.Falling(area.falls, area.fallsPerSecond));
        ground.Add(new Spotlight(hand, booth));
        return ground;
    }

    /// <summary>Creates the sign over the booth, with the name of the game.</summary>
    public static Label Sign() =>
        new("HOPREEL", Styles.Title)
        {
            Y = 203,
            Width = 350,
            Height = 90,
        };

    static Button Booth()
    {
        var booth = new Button
        {
            Name = "Booth",
            Width = 460,
            Height = 560,
            WhenClicked = () => UIGameWindow.Instance?.OnSlotMachineButtonClick(),
        };
        var reels = new BoothReels { Y = 27 };
        reels.Won += () => booth.Add(Sparkle.StarBurst(14)).Y = reels.Y;
        booth.Add(
            Sign(),
            reels,
            new SceneObject("Play")
            {
                Y = -112,
                Components = [new Pulsing()],
                Children =
                [
                    new Image("kit/button-orange")
                    {
                        Width = 290,
                        Height = 124,
                        Children = [new Shine()],
                    },
                    new Caption("HUD.PlaySlot", Styles.Button) { Y = 8 },
                ],
            }
        );
        // Numbers the lamps so that the light runs up on the left and down on the right.
        for (int i = 0; i < 2 * BulbsASide; i++)
        {
            bool left = i < BulbsASide;
            float y = TopBulbY - BulbGap * (left ? BulbsASide - 1 - i : i - BulbsASide);
            booth.Add(
                new Image("machine/bulb-glow")
                {
                    X = left ? -BulbX : BulbX,
                    Y = y,
                    Width = 90,
                    Height = 90,
                    Glow = true,
                    Components = [new ChasingLight(i)],
                }
            );
        }
        return booth;
    }
}
