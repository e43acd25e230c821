using Hopreel.Game.Social.Players;

namespace Hopreel.Picture;

/// <summary>A list in all its states: full, awaited, empty and out of reach. Some who stand in it have called themselves strange things.</summary>
sealed class ListSheet : SceneObject
{
    const int Players = 500, Own = 4;

    static readonly string[] names =
    [
        "Maple", "<color=#ff0000><size=200>Big Red</size>", new('W', 10000), "שלום עולם", "Zoë", "Ann@@type@;1@@request@;99", "👨‍👩‍👧‍👦 🐇🎩 🏴󠁧󠁢󠁳󠁣󠁴󠁿",
        "Z" + new string('\u0302', 300) + "algo", "Two\nlines\u2028three", "\u202eesrever", "", "The rabbit who would not stop talking",
    ];

    public ListSheet()
    {
        Anchor = Anchor.Fill;
        Add(new Cover { Colour = Styles.Night });
        PlayerPictures.Wake();
        Add(new Column(24)
        {
            Children =
            [
                Paper(780, new(Enumerable.Range(0, Players).Select(number => new FriendInfoS { usertag = $"TAG{number}", nick = names[number % names.Length], level = Players - number }))),
                Paper(200, new(null) { IsDone = false }),
                Paper(320, new([])),
                Paper(460, new(null)),
            ],
        });
    }

    static SceneObject Paper(float height, Answer answer)
    {
        var list = new AskedList<PlayerRow, FriendInfoS>(780, height - 40) { Empty = ("HUD.ComingSoon", "icons/mail-open") };
        list.Rows.StartsAt = _ => Own;
        list.Ask(() => answer, players => [.. players]);
        return new Image("kit/panel-row") { Width = 860, Height = height, Children = [list] };
    }

    sealed record Answer(IEnumerable<FriendInfoS>? Result) : IPending<IEnumerable<FriendInfoS>>
    {
        public bool IsDone { get; init; } = true;
    }

    sealed class PlayerRow : KitRow, IView<FriendInfoS>
    {
        readonly PlayerIcon picture = new(90);
        readonly KitName name = new(280);
        readonly Label level = new("", Styles.Gold);

        public PlayerRow() : base(780, 124) => Children = [picture, name, new Space(), level, new KitSmallButton(ButtonColour.Green, "Button.OK", 170)];

        public void Show(FriendInfoS player)
        {
            picture.Show(player.usertag, player.fbavatarurl);
            name.Show(player.Called);
            level.Text = $"{player.level}";
            IsOwn = player.usertag == $"TAG{Own}";
        }
    }
}
