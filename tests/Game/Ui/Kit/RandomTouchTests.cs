/*
 * A stress test that builds sheets full of controls and lets random input and random changes loose
 * on them for 600 frames. Change runs both from the frame loop and from button clicks, so the tree
 * also changes while a touch is being handled. All choices come from one seeded Random, so a
 * failing seed can be run again with the same choices. At the end the scene must still draw, have
 * logged no errors and hold only finite positions and sizes.
 */
using Hopreel.Game;

namespace Hopreel.Tests.Game.Ui.Kit;

public class RandomTouchTests
{
    /// <summary>
    /// Includes zero, a negative size, one far below a pixel and one far beyond the screen.
    /// </summary>
    static readonly float[] sizes = [0, -50, .001f, 30, 400, 100000];
    /// <summary>
    /// Covers empty text, bare line breaks, markup, mixed writing directions, half of a surrogate
    /// pair after a joiner, and a very long word.
    /// </summary>
    static readonly string[] texts = ["", "\n\n", "<size=400>Eve</size>", "שלום Eve 12", "\U0001F407\u200D\uD83D", new('w', 2000)];

    /// <summary>
    /// Builds new controls at each call, since earlier ones may be destroyed, moved or hidden by
    /// then.
    /// </summary>
    static Column Sheet()
    {
        var list = new KitList(700, 300);
        for (int i = 0; i < 9; i++)
            list.Rows.Add(new KitRow(700) { Children = [new Label($"Rabbit {i}"), new KitSmallButton(ButtonColour.Green, "Button.OK")] });
        var pages = new PagedView
        {
            Width = 700,
            Height = 200,
            AutoTurnSeconds = 1,
            Children = [new KitIcon("icons/coins", 90), new KitSwitch()],
        };
        var tabs = new ToggleGroup();
        return new(20)
        {
            Anchor = Anchor.TopWide,
            Stretch = true,
            Children =
            [
                new Row { Children = [new KitTab("Button.Yes", tabs), new KitTab("Button.No", tabs)] },
                list,
                pages,
                new KitField(400),
                new KitDropDown(400) { Options = texts },
                new KitButton(ButtonColour.Orange, "Button.Play"),
                new KitBar(300),
            ],
        };
    }

    // Two fingers and a keyboard use all kinds of controls at random, while code moves, resizes, hides and destroys them.
    [Theory, InlineData(24), InlineData(37), InlineData(73)]
    public void Random_touches_keys_and_changes_by_code_do_not_break_the_interface(int seed)
    {
        var random = new Random(seed);
        using var host = new Host(HopreelGame.Register);
        for (int frame = 0; frame < 600; frame++)
        {
            // Adds a sheet at frames 0, 100 and so on up to 500. Older sheets stay, so there is
            // something left to touch after many have been destroyed.
            if (frame % 100 == 0)
                foreach (var button in App.Root.Add(Sheet()).GetAllInChildren<Button>())
                    button.Clicked += Change;
            if (frame % 10 == 0)
                Change();
            for (int finger = 0; finger < 2; finger++)
            {
                var (x, y) = (random.Next(1080), random.Next(1920));
                // The calls follow no sensible order: a finger may move or lift without ever
                // having touched, or touch twice.
                Pick<Action<float, float, int>>([App.Touches.Down, App.Touches.Move, App.Touches.Up])(x, y, finger);
            }
            App.Keyboard.Press(Pick(Enum.GetValues<Key>()));
            App.Keyboard.Type(Pick(texts));
            host.Step();
        }
        host.TakeScreenshot().Dispose();
        Assert.Empty(host.Errors);
        // One NaN or infinite part makes the whole sum not finite, so a single check covers all
        // four.
        Assert.All(App.Root.GetAllInChildren<SceneObject>(), thing => Assert.True(float.IsFinite(thing.X + thing.Y + thing.Size.X + thing.Size.Y), $"{thing}"));

        void Change()
        {
            var things = App.Root.GetAllInChildren<SceneObject>();
            // The root has to outlive the changes, because later sheets are added to it.
            things.Remove(App.Root);
            // Pick would throw on an empty list.
            if (things.Count == 0)
                return;
            SceneObject thing = Pick(things),
                other = Pick(things);
            // If the condition of case 1 or 7 is not met, nothing happens in this call.
            switch (random.Next(8))
            {
                case 0:
                    thing.Destroy();
                    break;
                // Moving a thing below one of its own descendants would close the tree into a
                // ring.
                case 1 when !thing.GetAllInChildren<SceneObject>().Contains(other):
                    thing.SetParent(other, keepWorldPosition: true);
                    break;
                case 2:
                    thing.Active = false;
                    break;
                case 3:
                    thing.Interactable ^= true;
                    break;
                case 4:
                    thing.Scale = Pick([0, 1, -1f]);
                    break;
                case 5:
                    thing.Size = new(Pick(sizes), Pick(sizes));
                    break;
                case 6:
                    (thing as TextField ?? App.Root.GetInChildren<TextField>())?.Focus();
                    break;
                case 7 when thing is Label label:
                    label.Text = Pick(texts);
                    break;
            }
        }

        T Pick<T>(IReadOnlyList<T> from) => from[random.Next(from.Count)];
    }
}
