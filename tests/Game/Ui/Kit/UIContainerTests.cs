namespace Hopreel.Tests.Game.Ui.Kit;

public class UIContainerTests
{
    sealed class Row : UIObject<string>
    {
        public int Drawn;
        protected override void OnOriginSet() => Drawn++;
    }

    [Fact]
    public void A_view_that_is_put_aside_shows_the_next_data()
    {
        using var host = new Host();
        var root = App.Root.Add(new SceneObject());
        var list = new UIContainer<Row, string>(root, () => new Row(), text => text);
        list.Fill(["a", "b", "c"]);
        var rows = root.Children.ToArray();
        list.Remove("b");
        Assert.Same(rows[1], list.Add("d"));
        list.Fill(["x", "y", "z"]);
        Assert.Equal(["x", "y", "z"], root.Children.Cast<Row>().Select(row => row.Origin));
        Assert.Equal(3, root.Children.Count);
        Assert.Same(list.Add("x"), list.GetByOrigin("x"));
    }
}
