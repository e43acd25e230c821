/*
 * Builds a column of sample rows that ends in a popup panel, with fixed values in place of a
 * player's data. Each static method makes one part and the constructor stacks them in order. Parts
 * that are filled by a method call, such as badges, the bar, the list and the pages, are kept in a
 * variable first, because an object initializer cannot make such calls.
 */
namespace Hopreel.Picture;

/// <summary>The main pieces of the UI kit in one picture.</summary>
sealed class KitSheet : SceneObject
{
    public KitSheet()
    {
        Anchor = Anchor.Fill;
        Add(new ScreenOverlay { Colour = new(0x2f, 0x1c, 0x74) });
        // The pivot at the top edge makes the column hang from the top of the screen and grow
        // downwards. The empty object of height 50 only adds distance above the panel.
        Add(
            new Column(13)
            {
                Anchor = Anchor.Top,
                Pivot = new(.5f, 1),
                Y = -14,
                Children = [Counters(), Icons(), Styled(), Buttons(), Colours(), new SceneObject { Height = 50 }, Panel()],
            }
        );
    }

    static Row Counters() => new(40) { Children = [new KitPill("icons/heart"), new KitPill("icons/coins", 300), new KitPill("icons/carrot")] };

    static Row Icons()
    {
        var withPresent = new RoundIcon("icons/pass-ticket", "HUD.Icon.Pass");
        // One badge gets a plain count of 1, the other 12 news and no presents, so that two kinds
        // of badge can be compared.
        withPresent.Badge.ShowCount(1);
        var withNews = new RoundIcon("icons/bonus-wheel", "HUD.Icon.Wheel");
        withNews.Badge.ShowCount(presents: 0, news: 12);
        return new(36)
        {
            Height = 160,
            Children =
            [
                withPresent,
                withNews,
                new KitIconButton(ButtonColour.Blue, "icons/mail"),
                new KitIconButton(ButtonColour.Green, "icons/tick"),
                new KitIconButton(ButtonColour.Orange, "icons/gift"),
                new KitIconButton(ButtonColour.Red, "icons/bin"),
            ],
        };
    }

    static Row Styled() =>
        new(40)
        {
            Height = 100,
            Children =
            [
                new Label("HOPREEL", Styles.Title),
                new Label("12 450", Styles.Gold),
                new Label("Cup", Styles.Tag),
                new KitSmallButton(ButtonColour.Green, "Button.OK", 170),
            ],
        };

    static Row Buttons() =>
        new(24)
        {
            Children =
            [
                new KitButton(ButtonColour.Orange, "Button.Play", 420),
                new KitButton(ButtonColour.Green, "Button.Yes", 240),
                new KitButton(ButtonColour.Red, "Button.No", 240),
            ],
        };

    /// <summary>
    /// The last button has the same colour, text and width as a usable one would, so that only the
    /// look of a button that cannot be pressed differs.
    /// </summary>
    static Row Colours() =>
        new(24)
        {
            Children =
            [
                new KitButton(ButtonColour.Blue, "Button.OK", 280),
                new KitButton(ButtonColour.Grey, "Button.No", 280),
                new KitButton(ButtonColour.Green, "Button.OK", 280) { Interactable = false },
            ],
        };

    /// <summary>
    /// The settings lines are 740 wide, and so is the row with the field and the drop-down: 360 +
    /// 20 + 360 = 740. Keep these numbers in step, or the edges no longer line up.
    /// </summary>
    static PopupPanel Panel()
    {
        var tabs = new ToggleGroup();
        var bar = new KitBar(360);
        bar.SetData(20, 14, needAnimation: true);
        return new("HUD.Tab.Settings")
        {
            Gap = 20,
            Children =
            [
                Line("icons/music", "Music", new KitSwitch { IsOn = true }),
                Line("icons/vibration", "Vibration", new KitSwitch(), own: true),
                bar,
                new Row(20) { Children = [new KitField(360, "Button.Play"), new KitDropDown(360) { Options = ["Portugal", "Peru"], Selected = 0 }] },
                new Column
                {
                    Children =
                    [
                        new Row
                        {
                            // The tabs share one ToggleGroup, which ties them together, and just
                            // the first starts switched on.
                            Children =
                            [
                                new KitTab("HUD.Tab.Clan", tabs) { IsOn = true },
                                new KitTab("HUD.Tab.Map", tabs),
                                new KitTab("HUD.Tab.Leaderboard", tabs),
                            ],
                        },
                        new Row(40)
                        {
                            Picture = App.Art.Get("kit/panel-row"),
                            Padding = 24,
                            Children = [List(), Pages()],
                        },
                    ],
                },
            ],
        };
    }

    /// <summary>
    /// Makes one settings line with an icon, words and a switch. The words are shown as given,
    /// while own highlights the row.
    /// </summary>
    static KitRow Line(string icon, string words, KitSwitch toggle, bool own = false) =>
        new(740) { IsHighlighted = own, Children = [new KitIcon(icon, 70), new Label(words, Styles.Body), new Spacer(), toggle] };

    /// <summary>
    /// Eight rows of 100 are far more than the height of 224 can show, so the list is seen cut off
    /// as it is when it scrolls. The second row is highlighted. Counting from 1 skips the first
    /// face and needs at least nine entries in Faces.All.
    /// </summary>
    static KitList List()
    {
        var list = new KitList(380, 224);
        for (int i = 1; i <= 8; i++)
            list.Rows.Add(
                new KitRow(380, 100)
                {
                    IsHighlighted = i == 2,
                    Children = [new Image(Faces.All[i]) { Width = 66, Height = 66 }, new Label($"Rabbit {i}", Styles.Body)],
                }
            );
        return list;
    }

    /// <summary>
    /// The dots are given the very view that stands above them, so both must refer to the same
    /// pages object. The pages are added before the dots are made.
    /// </summary>
    static Column Pages()
    {
        var pages = new PagedView { Width = 230, Height = 170 };
        foreach (var icon in (string[])["icons/chest", "icons/sack", "icons/crown"])
            pages.Add(new KitIcon(icon, 150));
        return new(16) { Children = [pages, new KitDots(pages)] };
    }
}
