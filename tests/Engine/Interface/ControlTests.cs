/*
 * Checks toggles in a group and the drop-down list, driven both by taps and by code. The tests
 * find controls by name through the host and compare the events raised with the state left behind.
 * Each test goes on from the state its earlier steps left, so the order of its steps matters.
 */
namespace Hopreel.Tests.Engine.Interface;

public class ControlTests
{
    [Fact]
    public void Only_one_toggle_of_a_group_is_on_and_changes_by_code_raise_events_like_taps()
    {
        using var host = new Host();
        var heard = new List<string>();
        var group = new ToggleGroup();
        Toggle Tab(string name, float x)
        {
            var tab = new Toggle
            {
                Name = name,
                X = x,
                Group = group,
            };
            App.Root.Add(tab);
            tab.Changed += on => heard.Add($"{name} {on}");
            return tab;
        }
        var (a, b) = (Tab("a", -200), Tab("b", 200));
        a.IsOn = true;
        // The first tap turns a off before b goes on. The second tap on b adds no event, because a
        // tap cannot turn off the toggle that is on in a group.
        host.Tap("b").Tap("b");
        Assert.Equal(["a True", "a False", "b True"], heard);
        // Code can do what a tap cannot: leave the group with no toggle on.
        b.IsOn = false;
        Assert.False(a.IsOn || b.IsOn);
    }

    [Fact]
    public void A_long_drop_down_opens_at_its_selected_entry_and_closes_on_a_choice_a_tap_outside_or_Escape()
    {
        using var host = new Host();
        var countries = new DropDown("none", "none", new TextStyle())
        {
            Width = 500,
            Height = 90,
            Name = "Countries",
            Options = [.. Enumerable.Range(0, 241).Select(i => $"Country {i}")],
        };
        App.Root.Add(countries);
        int reported = -1;
        countries.Changed += index => reported = index;
        countries.Selected = 100;
        // Entry 102 is within reach without scrolling because the list opens at entry 100, which
        // is selected.
        host.Tap("Countries").Tap("Country 102");
        Assert.Equal((102, 102, false), (countries.Selected, reported, countries.IsOpen));
        // The tap that closes the list also reaches what it hits.
        bool isHit = false;
        App
            .Root.Add(
                new Button("none")
                {
                    Name = "Other",
                    Size = new(90),
                    Y = 900,
                }
            )
            .Clicked += () => isHit = true;
        host.Tap("Countries").Tap("Other");
        Assert.Equal((102, false, true), (countries.Selected, countries.IsOpen, isHit));

        // The first click opens the list and the second closes it, so no object named List is
        // left.
        countries.Click();
        countries.Click();
        Assert.Null(host.Find("List"));

        int backPresses = 0;
        App.Keyboard.BackPressed += () => backPresses++;
        // The open list uses up this Escape, so BackPressed stays silent. The next Escape finds
        // the list closed and gets through.
        host.Tap("Countries").Press(Key.Escape);
        Assert.Equal((false, 0), (countries.IsOpen, backPresses));
        host.Press(Key.Escape);
        Assert.Equal(1, backPresses);

        // The open list shows the old entries, so it closes when there are new ones.
        host.Tap("Countries");
        countries.Options = ["Elsewhere"];
        // Entry 102 does not exist among the new options, so the selection falls back to -1, which
        // means none.
        Assert.Equal((-1, false), (countries.Selected, countries.IsOpen));
    }
}
