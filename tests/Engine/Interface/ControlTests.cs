namespace Hopreel.Tests.Engine.Interface;

public class ControlTests
{
    [Fact]
    public void One_toggle_of_a_group_is_on_and_code_tells_like_a_tap()
    {
        using var host = new Host();
        var heard = new List<string>();
        var group = new ToggleGroup();
        Toggle Tab(string name, float x)
        {
            var tab = App.Root.Add(new Toggle { Name = name, X = x, Group = group });
            tab.Changed += on => heard.Add($"{name} {on}");
            return tab;
        }
        var (a, b) = (Tab("a", -200), Tab("b", 200));
        a.On = true;
        host.Tap("b").Tap("b");
        Assert.Equal(["a True", "a False", "b True"], heard);
        b.On = false;
        Assert.False(a.On || b.On);
    }

    [Fact]
    public void A_list_of_hundreds_opens_at_the_entry_chosen_and_takes_another()
    {
        using var host = new Host();
        var countries = App.Root.Add(new DropDown("none", "none", new TextStyle()) { Width = 500, Height = 90, Name = "Countries", Options = [.. Enumerable.Range(0, 241).Select(i => $"Country {i}")] });
        int told = -1;
        countries.Changed += index => told = index;
        countries.Selected = 100;
        host.Tap("Countries").Tap("Country 102");
        Assert.Equal((102, 102, false), (countries.Selected, told, countries.IsOpen));
        host.Tap("Countries").TapAt(new(0, 900));
        Assert.Equal((102, false), (countries.Selected, countries.IsOpen));

        countries.Click();
        countries.Click();
        Assert.Null(host.Find("List"));

        int back = 0;
        App.Keyboard.Back += () => back++;
        host.Tap("Countries").Press(Key.Escape);
        Assert.Equal((false, 0), (countries.IsOpen, back));
        host.Press(Key.Escape);
        Assert.Equal(1, back);
    }
}
