/*
 * Pins down the order in which scene objects and their components are created, enabled, started,
 * updated and destroyed. Each test opens a Host first, builds a tree under App.Root and moves
 * frames forward with host.Step. Recorder components append their calls to the shared list
 * `lines`, and the test compares that list with the expected order. xUnit makes a new instance of
 * the class for each test, so the list starts empty; the static Counter is shared. Tests that
 * assert without a Step check what adding an object does by itself.
 */
namespace Hopreel.Tests.Engine.Objects;

public class LifeCycleTests
{
    sealed class Recorder(List<string> lines, string name) : Component
    {
        /// <summary>
        /// Both hooks run after the line is logged, so the log shows the call even when the hook
        /// throws or destroys an object.
        /// </summary>
        public Action? Created,
            Updated;

        protected override void OnCreate()
        {
            lines.Add($"{name} create");
            Created?.Invoke();
        }

        protected override void OnEnable() => lines.Add($"{name} enable");

        protected override void OnStart() => lines.Add($"{name} start");

        protected override void OnUpdate()
        {
            lines.Add($"{name} update");
            Updated?.Invoke();
        }

        protected override void OnDisable() => lines.Add($"{name} disable");

        protected override void OnDestroy() => lines.Add($"{name} destroy");
    }

    sealed class Listener(Action whenDestroyed) : Component
    {
        /// <summary>
        /// The callback is registered only on creation, so a Listener that never joins a scene has
        /// nothing to call. OnDestroy then throws, to prove that the callback does not depend on it
        /// succeeding.
        /// </summary>
        protected override void OnCreate() => WhenDestroyed(whenDestroyed);

        protected override void OnDestroy() => throw new InvalidOperationException("on purpose");
    }

    readonly List<string> lines = [];

    [Fact]
    public void WhenDestroyed_callbacks_run_once_even_if_OnDestroy_fails()
    {
        using var host = new Host();
        int calls = 0;
        var place = App.Root.Add(new SceneObject { Components = [new Listener(() => calls++)] });
        host.Step();
        Assert.Equal(0, calls);
        // The exception of OnDestroy must not come out of Destroy, or the test would end here. The
        // second call must do nothing, or the count would be 2.
        place.Destroy();
        place.Destroy();
        Assert.Equal(1, calls);
    }

    [Fact]
    public void Every_component_is_created_before_any_is_enabled_and_starts_before_its_first_update()
    {
        using var host = new Host();
        var inner = new SceneObject { Components = [new Recorder(lines, "inner")] };
        App.Root.Add(new SceneObject { Components = [new Recorder(lines, "outer")], Children = [inner] });
        // Four of the expected lines come from Add, the next four from the first frame and the
        // last two from the second. "inner start" follows "outer update", so starting is not a
        // separate pass over the whole tree: a component starts just before its own first update.
        host.Step().Step();
        Assert.Equal(
            [
                "outer create",
                "inner create",
                "outer enable",
                "inner enable",
                "outer start",
                "outer update",
                "inner start",
                "inner update",
                "outer update",
                "inner update",
            ],
            lines
        );
    }

    [Fact]
    public void Inactive_objects_are_created_but_not_enabled_until_all_of_their_parents_are_active()
    {
        using var host = new Host();
        var inner = new SceneObject { Active = false, Components = [new Recorder(lines, "a")] };
        var outer = App.Root.Add(new SceneObject { Active = false, Children = [inner] });
        host.Step();
        Assert.Equal(["a create"], lines);
        // The parent is still inactive, so this alone must not enable the component. Activating
        // the parent then enables it at once, without a frame in between.
        inner.Active = true;
        Assert.Single(lines);
        outer.Active = true;
        Assert.Equal(["a create", "a enable"], lines);
    }

    [Fact]
    public void An_object_that_deactivates_itself_in_OnCreate_stays_inactive_with_its_children()
    {
        using var host = new Host();
        var child = new SceneObject { Components = [new Recorder(lines, "child")] };
        var parent = new SceneObject();
        // The component is added after construction because its hook needs the variable `parent`.
        // The hook runs during the creation pass, before anything is enabled, so the child must
        // not be enabled afterwards although its own Active was never changed.
        parent.AddComponent(new Recorder(lines, "parent") { Created = () => parent.Active = false });
        parent.Add(child);
        App.Root.Add(parent);
        Assert.False(child.IsActiveInTree);
        Assert.DoesNotContain("child enable", lines);
    }

    [Fact]
    public void An_object_that_deactivates_and_reactivates_itself_in_its_update_is_updated_only_once()
    {
        using var host = new Host();
        var target = new SceneObject();
        // A tuple assignment stores from left to right, so Active becomes false and then true
        // within the running update.
        target.AddComponent(new Recorder(lines, "a") { Updated = () => (target.Active, target.Active) = (false, true) });
        App.Root.Add(target);
        host.Step();
        // With an expected value, Assert.Single counts just the equal entries, so the create,
        // enable and disable lines do not matter here.
        Assert.Single(lines, "a update");
    }

    [Fact]
    public void An_object_destroyed_by_its_sibling_while_both_join_the_scene_is_never_created()
    {
        using var host = new Host();
        var victim = new SceneObject { Components = [new Recorder(lines, "victim")] };
        // The sibling stands before the victim in Children, so its hook runs while the victim
        // still waits for its own creation. The victim must then log nothing at all, not even a
        // destroy.
        var sibling = new SceneObject { Components = [new Recorder(lines, "a") { Created = victim.Destroy }] };
        App.Root.Add(new SceneObject { Children = [sibling, victim] });
        Assert.False(victim.IsInScene);
        Assert.Equal(["a create", "a enable"], lines);
    }

    [Fact]
    public void A_list_can_be_cleared_and_filled_again_within_one_frame()
    {
        using var host = new Host();
        var list = App.Root.Add(new SceneObject { Children = [new SceneObject("old"), new SceneObject("older")] });
        // The reference is taken before the list is cleared, to check afterwards how a destroyed
        // object looks to code that still holds it.
        var old = list.Children[0];
        list.DestroyChildren();
        list.Add(new SceneObject("new"));
        Assert.Equal(["new"], list.Children.Select(child => child.Name));
        Assert.False(old.Exists());
        // The object was named "old", so a null here means that OrNull turned the destroyed object
        // into a real null, which `?.` can skip.
        Assert.Null(old.OrNull()?.Name);
    }

    [Fact]
    public void A_failing_update_is_logged_and_does_not_stop_the_other_components()
    {
        using var host = new Host();
        // The failing component comes first, so "good update" can appear only if the loop goes on
        // after the exception.
        var bad = new Recorder(lines, "bad") { Updated = () => throw new Exception("no luck") };
        App.Root.Add(new SceneObject { Components = [bad, new Recorder(lines, "good")] });
        host.Step();
        Assert.Contains("good update", lines);
        Assert.Contains("no luck", Assert.Single(host.Errors));
    }

    [Fact]
    public void An_object_moved_to_another_parent_can_keep_its_position_on_the_screen()
    {
        using var host = new Host();
        var moved = new SceneObject
        {
            X = 30,
            Y = 10,
            Rotation = 20,
            Scale = .5f,
        };
        var parent = new SceneObject
        {
            X = 200,
            Scale = 2,
            Rotation = 90,
            Children = [moved],
        };
        App.Root.Add(parent);
        var other = new SceneObject
        {
            Y = -300,
            Scale = .5f,
            Rotation = -45,
        };
        App.Root.Add(other);
        // The position alone would not reveal a wrong rotation or scale, so a second point away
        // from the object's origin is compared too. The scale of `moved` is .5 × 2 = 1 in total,
        // so under `other`, with its scale of .5, its own scale has to become 2.
        var (before, corner) = (moved.WorldPosition, moved.ToCanvas(new(50, 50)));
        moved.SetParent(other, keepWorldPosition: true);
        Assert.Equal(before.X, moved.WorldPosition.X, 3);
        Assert.Equal(before.Y, moved.WorldPosition.Y, 3);
        Assert.Equal(corner.X, moved.ToCanvas(new(50, 50)).X, 1);
        moved.SetParent(App.Root);
        // Directly under App.Root, a world position is the local one divided by 100.
        Assert.Equal(moved.X / 100, moved.WorldPosition.X, 3);
    }

    [Fact]
    public void Two_apps_side_by_side_have_separate_PerRun_values()
    {
        using var first = new Host();
        using var second = new Host();
        // Stepping a host also selects the app whose value Counter reads. The increment therefore
        // belongs to `first`: `second` still sees 0, and `first` finds its 1 again.
        first.Step();
        Counter.Value++;
        second.Step();
        Assert.Equal(0, Counter.Value);
        first.Step();
        Assert.Equal(1, Counter.Value);
    }

    /// <summary>
    /// The function supplies the starting value for each run, so one static field can serve several
    /// apps.
    /// </summary>
    static readonly PerRun<int> Counter = new(() => 0);
}
