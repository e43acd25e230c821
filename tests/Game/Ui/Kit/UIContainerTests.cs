/*
 * Follows the views of a UIContainer through filling, removing and adding, comparing object
 * identity to prove that a removed view is used again.
 */
namespace Hopreel.Tests.Game.Ui.Kit;

public class UIContainerTests
{
    sealed class Line() : KitRow(400), IView<string>
    {
        public string Words = "";
        public void Show(string data) => Words = data;
    }

    [Fact]
    public void A_view_that_is_put_aside_shows_the_next_data()
    {
        using var host = new Host();
        var root = App.Root.Add(new SceneObject());
        var list = new UIContainer<Line, string>(root, text => text);
        list.Fill(["a", "b", "c"]);
        var rows = root.Children.ToArray();
        list.Remove("b");
        Assert.Same(rows[1], list.Add("d"));
        // Three views exist already, so three new texts must not bring a fourth.
        list.Fill(["x", "y", "z"]);
        Assert.Equal(["x", "y", "z"], root.Children.Cast<Line>().Select(row => row.Words));
        Assert.Equal(3, root.Children.Count);
        // "x" is already shown here; ViewOf must find the very view that Add returns.
        Assert.Same(list.Add("x"), list.ViewOf("x"));
    }
}
