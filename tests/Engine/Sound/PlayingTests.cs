/*
 * Checks AudioSource and Mixer without a sound output. Time moves in two ways: mixer.Advance
 * passes it without producing samples, and Listen mixes block after block and returns the left
 * channel. The clips hold a constant level instead of a wave, so a gap, fade or jump shows
 * directly in the samples. Most checks read the last sample heard, when fades have had time to
 * finish. The mixer is new for each test, while `block` is static and overwritten by each Mix.
 */
namespace Hopreel.Tests.Engine.Sound;

public class PlayingTests
{
    /// <summary>
    /// Holds 128 frames, with the left and right samples alternating. Sharing it works because
    /// xUnit runs the tests of one class one after another.
    /// </summary>
    static readonly float[] block = new float[128 * 2];

    readonly Mixer mixer = new();
    readonly Clip second = Tone(1, .5f);

    [Fact]
    public void A_paused_clip_resumes_where_it_stopped_and_plays_to_its_end()
    {
        var source = new AudioSource(mixer) { Clip = second };
        source.Play();
        // Played time adds up to .6 + .3 = .9 seconds, then 1.1, which is past the end of the
        // one-second clip. The ten seconds during the pause must not count.
        mixer.Advance(.6f);
        Assert.True(source.IsPlaying);
        source.Pause();
        mixer.Advance(10);
        Assert.False(source.IsPlaying);
        source.Play();
        mixer.Advance(.3f);
        Assert.True(source.IsPlaying);
        mixer.Advance(.2f);
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void A_loop_never_ends_and_has_no_gap()
    {
        var source = new AudioSource(mixer) { Clip = Tone(.01f, .5f), Loop = true };
        source.Play();
        // The start is skipped, so that only the steady part is compared. The .5 seconds after it
        // contain about 50 rounds of the short clip.
        Listen(.1f);
        Assert.All(Listen(.5f), sample => Assert.Equal(.5f, sample, .01f));
        Assert.True(source.IsPlaying);
    }

    [Fact]
    public void A_disabled_source_plays_nothing_and_stops_its_one_shots()
    {
        var source = new AudioSource(mixer) { Clip = second };
        source.Play();
        source.PlayOneShot(second);
        Listen(.1f);
        source.Enabled = false;
        source.Play();
        source.PlayOneShot(second);
        // Leaves time for the fade-out, after which the samples must be exactly zero. The calls
        // made while disabled must not take effect later either, when the source is enabled again.
        Listen(.05f);
        Assert.All(Listen(.1f), sample => Assert.Equal(0, sample));
        source.Enabled = true;
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void Many_loud_sounds_at_once_neither_clip_nor_click()
    {
        var source = new AudioSource(mixer) { Volume = 1.5f };
        // The levels .05, .1 and so on up to 1 add up to 10.5, and the volume makes that 15.75,
        // far above full scale. The mixer has to bring the sum down to between .8 and .9.
        for (int i = 1; i <= 20; i++)
            source.PlayOneShot(Tone(.2f, i / 20f));
        var heard = Listen(.15f);
        Assert.InRange(heard.Max(), .8f, .9f);
        source.Enabled = false;
        // The last sample from before the stop is put in front, so that a jump at the very moment
        // of disabling is caught too.
        heard = [heard[^1], .. Listen(.1f)];
        Assert.Equal(0, heard[^1]);
        Assert.All(heard.Zip(heard.Skip(1)), pair => Assert.InRange(pair.First - pair.Second, -.02f, .02f));
    }

    [Fact]
    public void A_sound_beyond_the_limit_replaces_the_one_closest_to_its_end_without_a_click()
    {
        var source = new AudioSource(mixer);
        source.PlayOneShot(Tone(3, .2f));
        source.PlayOneShot(second);
        // The 22 silent clips bring the number of sounds to 24. After .1 seconds `second` has .9
        // seconds left, the silent ones 1.9 and the long one 2.9, so the next sound has to replace
        // `second` and the level falls from .7 to .2.
        for (int i = 2; i < 24; i++)
            source.PlayOneShot(Tone(2, 0));
        Listen(.1f);
        source.PlayOneShot(Tone(2, 0));
        var heard = Listen(.1f);
        Assert.Equal(.2f, heard[^1], .01f);
        // The level may only fall, and by at most .01 per sample, so the replaced sound has to
        // fade out.
        Assert.All(heard.Zip(heard.Skip(1)), pair => Assert.InRange(pair.First - pair.Second, 0, .01f));
    }

    [Fact]
    public void Stopped_sounds_do_not_count_towards_the_limit()
    {
        var source = new AudioSource(mixer);
        for (int i = 0; i < 24; i++)
        {
            source.PlayOneShot(second);
            Listen(.03f);
            source.StopOneShots(second);
            // Gives the stopped sound time to fade out before the next round. If such sounds kept
            // their places, the 24 rounds would use up the limit.
            Listen(.03f);
        }
        source.PlayOneShot(second);
        source.PlayOneShot(Tone(2, 0));
        Assert.Equal(.5f, Listen(.1f)[^1], .01f);
    }

    [Fact]
    public void A_missing_sound_is_silent_and_ends_at_once_even_as_a_loop()
    {
        var source = new AudioSource(mixer) { Clip = new("missing", []), Loop = true };
        // Both ways of passing time have to notice that the clip is empty, because a loop without
        // samples would never reach an end by playing.
        foreach (Action play in (Action[])[() => Listen(.01f), () => mixer.Advance(.01f)])
        {
            source.Play();
            source.PlayOneShot(source.Clip);
            play();
            Assert.False(source.IsPlaying);
        }
    }

    [Fact]
    public void Another_clip_can_be_played_while_the_first_one_is_paused()
    {
        var source = new AudioSource(mixer) { Clip = second };
        source.Play();
        Listen(.1f);
        source.Pause();
        source.Clip = Tone(1, .2f);
        source.Play();
        Assert.Equal(.2f, Listen(.1f)[^1], .01f);
    }

    [Fact]
    public void A_clip_played_an_octave_higher_takes_half_the_time()
    {
        var source = new AudioSource(mixer);
        source.PlayOneShot(second, rate: 2);
        // At double speed the one-second clip lasts .5 seconds: it is still at full level after
        // .49 and silent after .54.
        Assert.Equal(.5f, Listen(.49f)[^1], .01f);
        Assert.Equal(0, Listen(.05f)[^1]);
    }

    [Fact]
    public void Two_pieces_of_music_crossfade_and_each_resumes_where_it_stopped()
    {
        AudioSource one = new(mixer) { Clip = second, FadeSeconds = .2f },
            other = new(mixer) { Clip = second, FadeSeconds = .2f };
        one.Play();
        Listen(.5f);
        one.Pause();
        other.Play();
        // Halfway through the fade, straight lines would give .25 + .25 = .5. The range asks for
        // curves that keep the power even: .5 × .707 for each clip, about .71 together.
        Assert.InRange(Listen(.1f)[^1], .7f, .8f);
        Assert.Equal(.5f, Listen(.2f)[^1], .01f);
        other.Stop();
        one.Play();
        // The clip lasts a second. 0.5 seconds of it were played before the pause, and 0.2 while it faded out.
        Assert.InRange(Listen(.25f)[^1], .4f, .5f);
        // The previous check ended at about .5 + .2 + .25 = .95 seconds of the clip, so it runs
        // out during this tenth.
        Assert.Equal(0, Listen(.1f)[^1], .01f);
    }

    [Fact]
    public void Mixing_allocates_nothing()
    {
        var source = new AudioSource(mixer) { Clip = second, Loop = true };
        source.Play();
        source.PlayOneShot(second);
        // Mixes once before counting, so that anything set up on first use is left out of the
        // measurement.
        mixer.Mix(block);
        long allocated = Allocations.CountBytes(() =>
        {
            for (int i = 0; i < 600; i++)
                mixer.Mix(block);
        });
        Assert.Equal(0, allocated);
    }

    // The samples of the left channel.
    float[] Listen(float seconds)
    {
        var heard = new List<float>();
        // Counts frames, not single values, and goes on to the end of a block, so slightly more
        // than the requested time may pass.
        while (heard.Count < seconds * Clip.SampleRate)
        {
            mixer.Mix(block);
            for (int i = 0; i < block.Length; i += 2)
                heard.Add(block[i]);
        }
        return [.. heard];
    }

    /// <summary>
    /// The number of frames is rounded down before it is doubled for the two channels, so a clip
    /// never ends in half a frame.
    /// </summary>
    static Clip Tone(float seconds, float level) => new("tone", [.. Enumerable.Repeat((short)(level * short.MaxValue), (int)(seconds * Clip.SampleRate) * 2)]);
}
