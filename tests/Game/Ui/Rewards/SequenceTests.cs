/*
 * Plays two sequences on one skeleton, the second while the first is still running, and records
 * the end of each clip in `heard`. The order of that list shows both that clips follow one another
 * and that the replaced sequence stays silent.
 */
namespace Hopreel.Tests.Game.Ui.Rewards;

public sealed class SequenceTests
{
    [Fact]
    public void Animations_of_a_sequence_play_in_order_and_a_replaced_sequence_never_calls_back()
    {
        using var host = new Host();
        var chest = App.Root.Add(new Skeleton("chest"));
        var heard = new List<string>();
        SkeletalAnimData Step(string clip) => new(clip, () => heard.Add(clip));

        UIAnimationAssistant.ShowSkeletalAnimationWithIndex(chest, [new("fall", () => heard.Add("earlier"))], setupPoseflag: true);
        // Half a second is too short for "fall" to end, so "earlier" is still outstanding when the
        // sequence is replaced.
        host.Step(.5f);
        UIAnimationAssistant.ShowSkeletalAnimationWithIndex(chest, [Step("fall"), Step("open") with { timeDelta = .5f }, new("openidle")], setupPoseflag: true);
        host.Step(1.4f);
        Assert.Equal(["fall"], heard);
        host.Step(1.6f);
        Assert.Equal(["fall", "open"], heard);
        Assert.Equal("openidle", chest.Player.ClipName);
        Assert.Empty(host.Errors);
    }
}
