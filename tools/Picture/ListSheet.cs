using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;

namespace Hopreel.Picture;

/// <summary>A list in all its states: filled, loading, empty and failed. Some of the players in it have unusual names, to test the layout.</summary>
sealed class ListSheet : SceneObject
{
    const int Players = 500,
        Own = 4;

    static readonly string[] names =
    [
        "Maple",
        "<color=#ff0000><size=200>Big Red</size>",
        new('W', 10000),
        "שלום עולם",
        "Zoë",
        "Ann@@type@;1@@request@;99",
        "👨‍👩‍👧‍👦 🐇🎩 🏴󠁧󠁢󠁳󠁣󠁴󠁿",
        "Z" + new string('\u0302', 300) + "algo",
        "Two\nlines\u2028three",
        "\u202eesrever",
        "",
        "The rabbit who would not stop talking",
    ];

    public ListSheet()
    {
        Anchor = Anchor.Fill;
        Add(new ScreenOverlay { Colour = Styles.Night });
        PlayerPictures.EnsureCreated();
        Add(
            new Column(24)
            {
                Children =
                [
                    Paper(780, new(Enumerable.Range(0, Players).Select(number => new Ranked<FriendInfoS>(number, Player(number))))),
                    Paper(200, new(null) { IsDone = false }),
                    Paper(320, new([])),
                    Paper(460, new(null)),
                ],
            }
        );
    }

    // An empty tag marks the row as the player's own, because nobody is logged in here. Every third player has the season pass.
    static FriendInfoS Player(int number) =>
        new()
        {
            usertag = number == Own ? "" : $"TAG{number}",
            nick = names[number % names.Length],
            clanname = names[(number + 1) % names.Length],
            level = Players - number,
            totalscore = (Players - number) * 1234,
            battlepass = number % 3 == 0 ? App.Clock.WallClock.ToUnixTimeMilliseconds() : 0,
        };

    static SceneObject Paper(float height, Answer answer)
    {
        var list = new RequestedList<UIGlobalRankPlayerItem, Ranked<FriendInfoS>>(780, height - 40) { EmptyMessage = ("HUD.ComingSoon", "icons/mail-open") };
        list.Rows.StartsAt = _ => Own;
        list.Request(() => answer, players => [.. players]);
        return new Image("kit/panel-row")
        {
            Width = 860,
            Height = height,
            Children = [list],
        };
    }

    sealed record Answer(IEnumerable<Ranked<FriendInfoS>>? Result) : IPending<IEnumerable<Ranked<FriendInfoS>>>
    {
        public bool IsDone { get; init; } = true;
    }
}
