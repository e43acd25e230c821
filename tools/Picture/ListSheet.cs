
namespace Hopreel.Picture;

/// <summary>Lists in all their states: full, awaited, empty and out of reach.</summary>
sealed class ListSheet : SceneObject
{
    public ListSheet()
    {
        Anchor = Anchor.Fill;
        Add(new Cover { Colour = Styles.Night });
        var list = new KitList(780, 520);
        new UIContainer<PlayerRow, int>(list.Rows, number => number.ToString()).Fill(Enumerable.Range(1, 8));
        ContentCover empty = new(), unreachable = new();
        empty.Tell("HUD.ComingSoon", "icons/mail-open");
        unreachable.TellNoConnection(() => { });
        Add(new Column(36) { Children = [Paper(list, 560), Paper(new ContentCover(), 200), Paper(empty, 320), Paper(unreachable, 460)] });
    }

    static SceneObject Paper(SceneObject content, float height) =>
        new Image("kit/panel-row") { Width = 860, Height = height, Children = [content] };

    sealed class PlayerRow : KitRow, IView<int>
    {
        readonly KitIcon picture = new("icons/player-1", 90);
        readonly Label name = new("", Styles.Body);

        public PlayerRow() : base(780, 124) => Children = [picture, name, new Space(), new KitSmallButton(ButtonColour.Green, "Button.OK", 170)];

        public void Show(int number)
        {
            picture.Picture = App.Art.Get($"icons/player-{number}");
            name.Text = $"Rabbit {number}";
            IsOwn = number == 2;
        }
    }
}
