using System.Diagnostics;
using Hopreel.Game;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;
using Hopreel.Game.Ui.Kit.Lists;
using SkiaSharp;

namespace Hopreel.Bench;

/// <summary>What a ranking of five hundred players costs when it is opened for the first time, and while it flies past.</summary>
static class ListFigures
{
    const int Players = 500, Width = 540, Height = 960, Runs = 3;

    public static IEnumerable<Figure> Measure()
    {
        // Whatever else the machine does only adds, so the best of a few runs counts.
        var runs = Enumerable.Range(0, Runs).Select(_ => Run()).ToArray();
        yield return new($"the longest frame while {Players} rows open", runs.Min(run => run.Opening), "ms", 33);
        yield return new("a frame while they fly past, the slowest of twenty", runs.Min(run => run.Scrolling), "ms", 16.7);
    }

    static (double Opening, double Scrolling) Run()
    {
        using var host = new Host(HopreelGame.StartOnMap);
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height));
        host.Step(2);
        App.Root.DestroyChildren();
        PlayerPictures.Wake();
        var list = new LongList<UIGlobalRankPlayerItem, Ranked<FriendInfoS>>(780, 1400);
        double opening = Frame(() =>
        {
            list.Show([.. Enumerable.Range(0, Players).Select(number =>
                new Ranked<FriendInfoS>(number, new() { usertag = $"{number * 7919}", nick = $"Rabbit {number}", level = Players - number }))]);
            App.Root.Add(list);
        });
        for (int i = 0; i < 30; i++) opening = Math.Max(opening, Frame());
        list.ScrollTo(Players - 1, glide: true);
        double[] flying = [.. Enumerable.Range(0, 60).Select(_ => Frame()).Order()];
        return (opening, flying[^(flying.Length / 20)]);

        double Frame(Action? first = null)
        {
            long start = Stopwatch.GetTimestamp();
            first?.Invoke();
            host.App.Step();
            host.App.Draw(surface.Canvas, Width, Height);
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
    }
}
