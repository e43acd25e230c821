namespace Hopreel.Common.Ui.Popups;

/// <summary>A long text to read. At its end sits a rabbit, which stamps its paw below the text when the player gets there.</summary>
/// <param name="parts">The icon of each section, and the KEY of its texts "KEY.Title" and "KEY.Text".</param>
public abstract class UIPagePopup(string titleKey, string endKey, params (string Icon, string Key)[] parts) : UIBaseWindow
{
    const float ListHeight = 1120,
        IconSide = 92,
        Gap = 26,
        TextWidth = PopupPanel.ContentWidth - IconSide - 2 * Gap;
    const float EndHeight = 300,
        RabbitX = -230,
        EndX = 110,
        EndWidth = 440,
        PawY = -64,
        AtEnd = .01f;

    static readonly TextStyle text = Styles.Small with { Size = 36 };

    readonly KitList list = new(PopupPanel.ContentWidth, ListHeight, gap: 34);
    readonly RabbitInHat rabbit = new()
    {
        Anchor = Anchor.Bottom,
        X = RabbitX,
        Scale = .7f,
    };
    readonly Stamp paw = new("social/paw") { Position = new(EndX, PawY), Rotation = -12 };

    /// <summary>This popup is in front of everything, because the player can also open it from the question about the terms, before there is a map.</summary>
    protected internal override bool IsCover => true;

    public override void OpenWindow()
    {
        list.NormalisedPosition = 1;
        paw.Active = false;
        rabbit.StartIdling();
        base.OpenWindow();
    }

    /// <summary>Returns the text with this key. A derived class can return another one, for example if nobody else uses the same game server.</summary>
    protected virtual string GetText(string key) => Language.Get(key);

    protected internal override void Layout()
    {
        foreach (var (icon, key) in parts)
        {
            list.Rows.Add(
                new Row(Gap)
                {
                    Align = Anchor.TopLeft,
                    Children =
                    [
                        new KitIcon(icon, IconSide),
                        new Column(gap: 6)
                        {
                            Align = Anchor.Left,
                            Children =
                            [
                                new Caption($"{key}.Title")
                                {
                                    Width = TextWidth,
                                    Wrap = true,
                                    Align = Anchor.Left,
                                },
                                new Caption(() => GetText($"{key}.Text"), text)
                                {
                                    Width = TextWidth,
                                    Wrap = true,
                                    Align = Anchor.Left,
                                    LineSpacing = 1.1f,
                                },
                            ],
                        },
                    ],
                }
            );
        }
        rabbit.JumpWhenTapped();
        list.Rows.Add(
            new SceneObject("End")
            {
                Width = PopupPanel.ContentWidth,
                Height = EndHeight,
                Children =
                [
                    rabbit,
                    new Caption(endKey, text)
                    {
                        Anchor = Anchor.Top,
                        X = EndX,
                        Pivot = new(.5f, 1),
                        Y = -10,
                        Width = EndWidth,
                        Wrap = true,
                    },
                    paw,
                ],
            }
        );
        Show(new PopupPanel(titleKey) { Children = [list] });
    }

    protected override void OnUpdate()
    {
        if (paw.Active || !IsWindowCompletelyOpen() || list.NormalisedPosition > AtEnd)
            return;
        paw.ComeDown();
        rabbit.PlayOnce("hatjump2");
    }
}
