/*
 * Follows one series of scene loads, in which a successful load replaces the objects under
 * App.Root and a failed one leaves them alone.
 */
namespace Hopreel.Tests.Engine.Objects;

public class SceneTests
{
    [Fact]
    public void Loading_a_scene_destroys_all_objects_not_kept_and_a_failed_load_changes_nothing()
    {
        using var host = new Host();
        var changes = new List<string>();
        App.Scenes.Changed += (previous, next) => changes.Add($"{previous}>{next}");
        App.Scenes.Register("one", () => new SceneObject());
        App.Scenes.Register("two", () => new SceneObject());
        App.Scenes.Register("broken", () => throw new Exception("no tent"));
        App.Scenes.Load("one");
        // Current is captured here because the later load replaces it.
        var (one, loose, kept) = (App.Scenes.Current, App.Root.Add(new SceneObject()), App.Root.Add(new SceneObject { KeepAcrossScenes = true }));
        App.Scenes.Load("broken");
        App.Scenes.Load("none");
        Assert.True(one.Exists() && loose.Exists());
        App.Scenes.Load("two");
        Assert.False(one.Exists() || loose.Exists());
        Assert.Equal([App.Scenes.Current!, kept], App.Root.Children);
        // The first load has no previous scene, so nothing stands before its ">". The two failed
        // loads raise no event, but each adds one error.
        Assert.Equal([">one", "one>two"], changes);
        Assert.Equal(2, host.Errors.Count);
    }
}
