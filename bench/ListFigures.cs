/*
 * Builds a long list of made-up rankings or chat messages, opens it in a fresh host and times
 * whole frames, each an update plus a drawing into memory. The public method runs the generic one
 * for both kinds of list, which repeats the run and turns the best times into two figures. Within
 * a run the order matters: the opening frames come first, then the jump to the end, then the
 * scrolling frames.
 */
using System.Diagnostics;
using Hopreel.Common.Ui.Kit.Lists;
using Hopreel.Game;
using Hopreel.Game.Social.Clans.Chat;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;
using SkiaSharp;

namespace Hopreel.Bench;

/// <summary>Measures the frames of a ranking of 500 players and of a clan chat of 100 messages, when first opened and while scrolling fast.</summary>
static class ListFigures
{
    const int Players = 500,
        Messages = 100,
        Width = 540,
        Height = 960,
        Runs = 3;

    /// <summary>The content of three kinds of chat messages: a text, a request for lives and a clan gift.</summary>
    static readonly string[] messageKinds = ["type@;0@@topic@;Talk.Any@@line@;{0}", "type@;1@@received@;2@@request@;8", "type@;1@@request@;99"];

    public static IEnumerable<Figure> Measure() =>
        [
            .. Measure<UIGlobalRankPlayerItem, Ranked<FriendInfoS>>($"{Players} players", CreateRanking),
            .. Measure<ClanChatRow, ClanChatMsgCommon>($"{Messages} messages", CreateMessages),
        ];

    static List<Ranked<FriendInfoS>> CreateRanking()
    {
        // The place counts from 0 and the level falls as it rises: place 0 has level 500, place
        // 499 has level 1.
        return [.. Enumerable.Range(0, Players).Select(place => new Ranked<FriendInfoS>(place, CreatePlayer(place)))];

        static FriendInfoS CreatePlayer(int place) =>
            new()
            {
                usertag = $"{place * 7919}",
                nick = $"Rabbit {place}",
                level = Players - place,
            };
    }

    static List<ClanChatMsgCommon> CreateMessages()
    {
        return [.. Enumerable.Range(0, Messages).Select(CreateMessage)];

        static ClanChatMsgCommon CreateMessage(int number)
        {
            // The kinds take turns: number 4 gives 4 % 3 = 1, the request for lives. Only the text
            // has a placeholder, so the other two ignore the number.
            string content = string.Format(messageKinds[number % messageKinds.Length], number);
            return new ClanChatMsgS { timestamp = $"{number}", msgcontent = $"usertag@;{number * 7919}@@{content}" }.Read()!;
        }
    }

    static IEnumerable<Figure> Measure<TRow, TData>(string what, Func<List<TData>> create)
        where TRow : SceneObject, IView<TData>, new()
    {
        // Other work of the computer can only add time, so the best of three runs counts.
        var runs = Enumerable.Range(0, Runs).Select(_ => Run<TRow, TData>(create)).ToArray();
        // Each minimum is taken on its own, so the two figures can come from different runs.
        yield return new($"longest frame while a list of {what} opens", runs.Min(run => run.Opening), "ms", 33);
        yield return new($"frame while a list of {what} scrolls fast, 95th percentile", runs.Min(run => run.Scrolling), "ms", 16.7);
    }

    static (double Opening, double Scrolling) Run<TRow, TData>(Func<List<TData>> create)
        where TRow : SceneObject, IView<TData>, new()
    {
        using var host = new Host(HopreelGame.StartOnMap);
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height));
        host.Step(2);
        // Removes what the map start put under the root, so that the frames show the cost of the
        // list and not of the map.
        App.Root.DestroyChildren();
        PlayerPictures.EnsureCreated();
        var list = new LongList<TRow, TData>(780, 1400);
        var data = create();
        // Showing the data and adding the list count towards the first frame. The data is created
        // before, so its cost does not.
        double opening = Frame(() =>
        {
            list.Show(data);
            App.Root.Add(list);
        });
        // Opening work may reach into later frames, so the longest of 31 frames counts.
        for (int i = 0; i < 30; i++)
            opening = Math.Max(opening, Frame());
        list.ScrollToEnd();
        // All 60 frames run in sequence before the sorting begins.
        double[] frames = [.. Enumerable.Range(0, 60).Select(_ => Frame()).Order()];
        // 60 / 20 = 3, so this takes the third longest frame, and two slower ones are left out.
        return (opening, frames[^(frames.Length / 20)]);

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
