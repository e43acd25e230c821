namespace Hopreel.Tests.Game.Core.Foundation;

public class SceneSingletonTests
{
    sealed class Manager : SceneSingleton<Manager>
    {
        public int Inits;
        public bool SawItself;

        protected override void Init()
        {
            Inits++;
            SawItself = Instance == this;
        }
    }

    static SceneObject Holding(params SceneObject[] children) => new() { Components = [new Manager()], Children = children };

    [Fact]
    public void Asking_makes_none_and_creating_makes_one_that_is_set_up()
    {
        using var host = new Host();
        Assert.Null(Manager.Instance);
        var manager = Manager.CreateInstance(true);
        Assert.Equal((1, true), (manager.Inits, manager.SawItself));
        Assert.Same(manager, Manager.CreateInstance(false));
    }

    [Fact]
    public void A_second_copy_in_a_scene_ends_itself_and_leaves_its_neighbours()
    {
        using var host = new Host();
        var neighbour = new SceneObject();
        var scene = App.Root.Add(new SceneObject { Children = [Holding(), Holding(), neighbour] });
        Assert.Equal(2, scene.Children.Count);
        Assert.True(neighbour.IsLive);
        Assert.Same(scene.Children[0].Get<Manager>(), Manager.Instance);
    }

    [Fact]
    public void The_next_scene_brings_its_own_unless_the_old_one_stays()
    {
        using var host = new Host();
        App.Scenes.Register("map", () => new SceneObject { Children = [Holding()] });
        var first = Manager.CreateInstance(false);
        App.Scenes.Load("map");
        var second = Manager.Instance;
        Assert.NotSame(first, second);

        second!.Object.MoveTo(null);
        second.Object.KeepAcrossScenes = true;
        App.Scenes.Load("map");
        Assert.Same(second, Manager.Instance);
        Assert.Equal(1, second.Inits);
    }

    [Fact]
    public void A_delayed_call_never_comes_from_inside_the_asking_and_survives_the_scene()
    {
        using var host = new Host();
        App.Scenes.Register("map", () => new SceneObject());
        var calls = new List<string>();
        InvokeHelper.Invoke(() => calls.Add("at once"), 0);
        InvokeHelper.Invoke(() => calls.Add("already true"), Wait.Until(() => true));
        InvokeHelper.Invoke(() => calls.Add("later"), 1);
        Assert.Empty(calls);
        host.Step();
        App.Scenes.Load("map");
        Assert.Equal(["already true", "at once"], calls.Order());
        App.Clock.Scale = 2;
        host.Step(.6f);
        Assert.Equal("later", calls[^1]);
    }
}
