/*
 * Checks the lifetime of a SceneSingleton, from creation on demand through duplicates in a scene
 * to scene changes, and the delayed calls of InvokeHelper. The nested Manager records its Init
 * calls, and its objects enter the scene through App.Root or through a scene registered with
 * App.Scenes.
 */
namespace Hopreel.Tests.Game.Core.Foundation;

public class SceneSingletonTests
{
    sealed class Manager : SceneSingleton<Manager>
    {
        public int Inits;
        public bool WasInstanceInInit;

        protected override void Init()
        {
            Inits++;
            // Instance must already be set while Init runs, so that code called from Init can use
            // it.
            WasInstanceInInit = Instance == this;
        }
    }

    static SceneObject WithManager(params SceneObject[] children) => new() { Components = [new Manager()], Children = children };

    [Fact]
    public void Instance_is_null_until_CreateInstance_makes_and_initialises_one()
    {
        using var host = new Host();
        Assert.Null(Manager.Instance);
        var manager = Manager.CreateInstance(true);
        Assert.Equal((1, true), (manager.Inits, manager.WasInstanceInInit));
        Assert.Same(manager, Manager.CreateInstance(false));
    }

    [Fact]
    public void A_second_instance_in_a_scene_removes_itself_but_not_the_objects_beside_it()
    {
        using var host = new Host();
        var neighbour = new SceneObject();
        var scene = App.Root.Add(new SceneObject { Children = [WithManager(), WithManager(), neighbour] });
        // Three children went in and two remain, as the second manager's object is gone and the
        // first stays the instance.
        Assert.Equal(2, scene.Children.Count);
        Assert.True(neighbour.IsInScene);
        Assert.Same(scene.Children[0].Get<Manager>(), Manager.Instance);
    }

    [Fact]
    public void A_new_scene_replaces_the_instance_unless_it_is_kept_across_scenes()
    {
        using var host = new Host();
        // The factory runs at each load, so each load brings a new Manager.
        App.Scenes.Register("map", () => new SceneObject { Children = [WithManager()] });
        var first = Manager.CreateInstance(false);
        App.Scenes.Load("map");
        var second = Manager.Instance;
        Assert.NotSame(first, second);

        // Once detached and marked, this manager outlives the next load. The one that the factory
        // makes there gives way to it, and Init does not run again.
        second!.Object.SetParent(null);
        second.Object.KeepAcrossScenes = true;
        App.Scenes.Load("map");
        Assert.Same(second, Manager.Instance);
        Assert.Equal(1, second.Inits);
    }

    [Fact]
    public void A_delayed_call_never_runs_inside_Invoke_and_survives_a_scene_change()
    {
        using var host = new Host();
        App.Scenes.Register("map", () => new SceneObject());
        var calls = new List<string>();
        InvokeHelper.Invoke(() => calls.Add("at once"), 0);
        InvokeHelper.Invoke(() => calls.Add("already true"), Wait.Until(() => true));
        InvokeHelper.Invoke(() => calls.Add("later"), 1);
        // Neither a delay of 0 nor a condition that is already true lets a call run at once.
        Assert.Empty(calls);
        host.Step();
        App.Scenes.Load("map");
        // Sorted, because the order of these two calls is not part of the rule.
        Assert.Equal(["already true", "at once"], calls.Order());
        App.Clock.Scale = 2;
        // At scale 2, a step of .6 counts as 1.2, which passes the delay of 1.
        host.Step(.6f);
        Assert.Equal("later", calls[^1]);
    }
}
