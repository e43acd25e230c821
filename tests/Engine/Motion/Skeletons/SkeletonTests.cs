/*
 * Checks the skeleton player against small rigs written as JSON: clip order and timing, events,
 * blending, skins, draw order, shared clips and errors in a rig. xUnit creates the class anew for
 * each test, so the player and the two lists start fresh. The constructor records completed clips
 * by name and fired events in brackets in one list, which lets a test compare their order. Tests
 * call Advance here to move in frames of 1/60 s, or player.Advance to cover everything in one long
 * step.
 */
namespace Hopreel.Tests.Engine.Motion.Skeletons;

public class SkeletonTests
{
    /// <summary>
    /// The numbers below are used throughout: the head rests at y = 10, so "up" ends at 110 and
    /// "high" holds it at 210. A slot without a picture shows its own name.
    /// </summary>
    const string Frog = """
        {
          "bones": { "root": {}, "head": { "parent": "root", "y": 10 }, "tuft": { "parent": "head", "y": 5, "sway": { "length": 20 } } },
          "slots": { "back": { "bone": "root" }, "face": { "bone": "head", "pivot": [4, 6] }, "eyes": { "bone": "head", "picture": "open" } },
          "skins": { "gold": { "face": "golden face", "shut": "golden shut" } },
          "clips": {
            "up": { "length": 1, "bones": { "head": { "move": [[0, 0, 0], [1, 0, 100, "linear"]] } } },
            "high": { "length": 2, "loop": true, "fade": 0.5, "bones": { "head": { "move": [[0, 0, 200]] } } },
            "entrance": { "length": 1, "fade": 0, "bones": { "root": { "scale": [[0, 0], [1, 1]] } } },
            "blink": { "length": 0.5, "slots": { "eyes": { "picture": [[0.2, "shut"]], "order": [[0.1, "back"]] } }, "events": { "shut": 0.2, "end": 0.5 } }
          }
        }
        """;

    readonly List<string> events = [],
        warnings = [];
    readonly SkeletonPlayer player;

    public SkeletonTests()
    {
        var log = new Log();
        log.Written += (_, text, _) => warnings.Add(text);
        player = new(RigReader.Read("frog", _ => Frog, log));
        player.Completed += clip => events.Add(clip);
        player.EventFired += name => events.Add($"[{name}]");
    }

    [Fact]
    public void Queued_clips_play_in_order_and_each_reports_its_end_once()
    {
        player.Play("high");
        Advance(1);
        player.Queue("blink");
        // "high" ends its loop at 2 s, "blink" runs until 2.5 s and "up" starts at 3 s after its
        // delay. During the delay "blink" remains the current clip, as the check at 2.7 s shows.
        player.Queue("up", delay: .5f);
        Assert.Equal("high", player.ClipName);

        Advance(1.1f);
        Assert.Equal("blink", player.ClipName);
        Advance(.6f);
        Assert.Equal("blink", player.ClipName);
        Advance(.5f);
        Assert.Equal("up", player.ClipName);
        Advance(5);
        Assert.Equal(["high", "[shut]", "[end]", "blink", "up"], events);
        Assert.Equal(110, player.BonePosition("head").Y, .01);
    }

    [Fact]
    public void One_long_step_reports_the_end_of_every_loop_within_it()
    {
        player.Play("high");
        // Loops of 2 s end at 2, 4 and 6 s, all within this step.
        player.Advance(6.5f);
        Assert.Equal(["high", "high", "high"], events);
    }

    [Fact]
    public void A_completion_handler_can_play_the_next_clip()
    {
        player.Completed += clip => player.Play(clip == "up" ? "blink" : "up", loop: false);
        player.Play("up");
        // Time left over in a step goes to the next clip: 1 + .5 + 1 s are used up, and the
        // remaining .3 s just pass "shut" at .2 s.
        player.Advance(2.8f);
        Assert.Equal(["up", "[shut]", "[end]", "blink", "up", "[shut]"], events);
        Assert.Equal("blink", player.ClipName);
    }

    [Fact]
    public void An_event_at_the_end_of_a_clip_can_play_the_same_clip_again()
    {
        player.EventFired += name =>
        {
            if (name == "end")
                player.Play("blink");
        };
        player.Play("blink");
        player.Advance(1.3f);
        Assert.Equal(["[shut]", "[end]", "[shut]", "[end]", "[shut]"], events);
    }

    [Fact]
    public void A_missing_clip_is_logged_once_and_completes_at_once_so_that_no_caller_waits_forever()
    {
        // The second round shows that the clip completes each time, but that the warning is
        // written only once.
        for (int i = 0; i < 2; i++)
        {
            player.Play("nothing");
            player.Queue("up");
            Advance(.1f);
        }
        Assert.Equal(["nothing", "nothing"], events);
        Assert.Equal("up", player.ClipName);
        Assert.Equal(["rig \"frog\" has no clip \"nothing\""], warnings);
    }

    [Fact]
    public void A_new_clip_blends_in_from_the_visible_pose_even_after_a_reset()
    {
        player.Play("up");
        Advance(1);
        // Neither call may change where the blend starts, which is the last visible pose at 110
        // and not the resting pose at 10.
        player.ResetPose();
        player.ClearTracks();
        player.Play("high");
        Assert.Equal(110, player.BonePosition("head").Y, .01);
        // Half of the .5 s fade has passed, so the head is midway between 110 and 210.
        Advance(.25f);
        Assert.Equal(160, player.BonePosition("head").Y, 1);
        Advance(.3f);
        Assert.Equal(210, player.BonePosition("head").Y, .01);

        // With a fade of 0 the clip applies at once, and its root scale of 0 pulls the head to the
        // origin.
        player.Play("entrance");
        Assert.Equal(0, player.BonePosition("head").Y);
    }

    [Fact]
    public void Clips_and_skins_decide_which_pictures_are_drawn_and_in_which_order()
    {
        Assert.Equal("back, face, open", Pictures());
        player.Skin = "gold";
        player.Play("blink");
        Assert.Equal("back, golden face, open", Pictures());
        // By now the eyes have moved to just after "back" (at .1 s) and changed to "shut" (at .2
        // s), which the gold skin replaces in turn.
        Advance(.3f);
        Assert.Equal("back, golden shut, golden face", Pictures());
        player.Skin = "default";
        Assert.Equal("back, shut, face", Pictures());
        // The rig has no clip of this name: "blink" is played in the skin "gold", while ClipName
        // keeps the name that was asked for.
        player.Play("blink_gold");
        Assert.Equal("back, golden face, open", Pictures());
        Assert.Equal("blink_gold", player.ClipName);

        // The pivot lands on the head bone. Bones count y upwards and slot matrices downwards, so
        // 10 becomes -10.
        var face = player.Slots[1].Matrix.MapPoint(4, 6);
        Assert.Equal((0, -10), (face.X, face.Y));
    }

    [Fact]
    public void A_moving_skeleton_allocates_nothing()
    {
        player.Play("high");
        // Gets past the fade and the first loop end before measuring. The measured 1.67 s contain
        // another loop end, whose entry still fits into the list's capacity.
        Advance(3);
        long allocated = Allocations.CountBytes(() =>
        {
            for (int i = 0; i < 100; i++)
                player.Advance(1 / 60f);
        });
        Assert.Equal(0, allocated);
    }

    [Fact]
    public void A_rig_can_use_the_clips_of_another_rig_and_add_motion_of_its_own()
    {
        const string toad = """
            {
              "clipsOf": "frog",
              "bones": { "root": {}, "head": { "parent": "root", "y": 20 }, "crown": { "parent": "head" } },
              "slots": { "eyes": { "bone": "head", "picture": "toad" } },
              "clips": {
                "up": { "bones": { "crown": { "x": [[0, 5]] } } },
                "high": { "bones": { "head": { "y": [[0, 50]] } }, "slots": { "eyes": { "picture": [[0, "*-proud"]] } } }
              }
            }
            """;
        var other = new SkeletonPlayer(RigReader.Read("toad", name => name == "toad" ? toad : Frog, new Log()));
        // The frog's motion of 100 is added to the toad's own resting height of 20, and the toad's
        // crown motion joins in. The length comes from the frog, too.
        other.Play("up");
        other.Advance(1);
        Assert.Equal((new(0, 120), new(5, 120)), (other.BonePosition("head"), other.BonePosition("crown")));
        other.Play("blink");
        other.Advance(.3f);
        Assert.Equal("shut", other.Slots[0].Picture);
        // The toad's own head motion replaces the frog's 200, giving 20 + 50. The "*" stands for
        // the slot's usual picture.
        other.Play("high");
        other.Advance(1);
        Assert.Equal(("toad-proud", 70), (other.Slots[0].Picture, other.BonePosition("head").Y));
    }

    [Fact]
    public void An_upright_bone_stays_upright_when_its_parent_turns()
    {
        const string guard = """
            {
              "bones": { "arm": {}, "lantern": { "parent": "arm", "y": -40, "upright": true }, "flame": { "parent": "lantern", "y": -10 } },
              "clips": { "raise": { "length": 1, "bones": { "arm": { "rotate": [[0, 90]] } } } }
            }
            """;
        var other = new SkeletonPlayer(RigReader.Read("guard", _ => guard, new Log()));
        other.Play("raise");
        other.Advance(1);
        // The turned arm swings the lantern to (40, 0), and the flame hangs 10 below it. Without
        // "upright" it would be at (50, 0).
        Assert.Equal((40, -10), (MathF.Round(other.BonePosition("flame").X), MathF.Round(other.BonePosition("flame").Y)));
    }

    /// <summary>
    /// The whole rig is checked while it is read, so the error comes from Read and not from playing
    /// a clip.
    /// </summary>
    [Theory]
    [InlineData("""{ "slots": { "a": { "bone": "leg" } } }""", "no bone \"leg\"")]
    [InlineData("""{ "clips": { "a": { "length": 0 } } }""", "a clip needs a length above 0")]
    [InlineData(
        """{ "bones": { "b": {} }, "clips": { "a": { "length": 1, "bones": { "b": { "rotate": [[0, 1], [1, 2, "bendy"]] } } } } }""",
        "no curve \"bendy\""
    )]
    public void A_broken_rig_fails_with_a_message_that_names_the_problem(string json, string problem) =>
        Assert.Equal(problem, Assert.Throws<FormatException>(() => RigReader.Read("x", _ => json, new Log())).Message);

    void Advance(float seconds)
    {
        // Rounding keeps float errors from losing a frame, as 1.1 s must give 66 steps.
        for (int i = (int)MathF.Round(seconds * 60); i > 0; i--)
            player.Advance(1 / 60f);
    }

    string Pictures()
    {
        var names = new List<string>();
        foreach (var slot in player.Slots)
            names.Add(slot.Picture);
        return string.Join(", ", names);
    }
}
