/*
 * Plays named clips, which are functions that build a tween for the player's object, and checks
 * playing, queueing, stopping and completing them through the callbacks they run.
 */
namespace Hopreel.Tests.Engine.Motion;

public class ClipPlayerTests
{
    [Fact]
    public void Clips_play_queue_and_stop_and_an_unknown_one_holds_nobody_up()
    {
        using var host = new Host();
        var said = new List<string>();
        var player = App.Root.Add(new SceneObject()).AddComponent(new ClipPlayer
        {
            Clips =
            {
                ["Push"] = button => new Sequence(button).Append(button.ScaleTo(.9f, .1f)).Call(() => said.Add("pushed")),
                ["Rise"] = button => button.ScaleTo(1, .1f).OnComplete(() => said.Add("risen")),
            },
        });

        Assert.Equal(.1f, player.Play("Push").Duration);
        // An unknown name is skipped without an error, so "Rise" follows "Push" directly.
        player.Queue("Nothing");
        player.Queue("Rise");
        host.Step(.1f);
        Assert.Equal(["pushed"], said);
        host.Step(.2f);
        Assert.Equal(["pushed", "risen"], said);
        Assert.False(player.IsPlaying());

        player.Play("Push");
        player.Queue("Rise");
        host.Step(.05f);
        Assert.True(player.IsPlaying("Push") && !player.IsPlaying("Rise"));
        // Stop also empties the queue and leaves the scale where it was, partway to .9, without
        // running a callback.
        player.Stop();
        host.Step(.5f);
        Assert.Equal(2, said.Count);
        Assert.InRange(player.Object.Scale, .9f, .99f);

        // Complete jumps to the end and runs the callback at once, without a step.
        player.Play("Push").Complete();
        Assert.Equal((.9f, 3), (player.Object.Scale, said.Count));
        Assert.Empty(host.Errors);
    }
}
