/*
 * Builds a badge from three numbers (camp, ground, emblem), each picked in its own group of
 * toggles. Ask sets the toggles from a badge text, opens the window and passes on the result. The
 * toggles drive everything else: a cell that turns on stores its number in the chosen field and
 * redraws the preview. Roll works the same way, by selecting random badges, so taps, rolls and the
 * first selection share one path.
 */
namespace Hopreel.Game.Social.Clans;

/// <summary>Lets the player put together the badge of their clan, or choose one at random.</summary>
public sealed class PopClanBadgeSelect : UIPopupWindow
{
    const float BadgeSide = 260,
        CellSide = 86,
        CellGap = 7,
        IconSide = 62;

    /// <summary>
    /// When the player asks for a random badge, this many are shown one after another, each a little longer than the one before. The last one stays.
    /// </summary>
    const int Rolls = 16;

    /// <summary>
    /// The waits grow geometrically: .04 s, then .0452 s, up to about .25 s after the 16th badge,
    /// which makes a roll last about 1.9 s.
    /// </summary>
    const float FirstRollSeconds = .04f,
        SlowdownFactor = 1.13f;

    readonly ClanBadge badge = new(BadgeSide);
    /// <summary>
    /// Camps are numbered from 0, so a camp's number is its index. Grounds and emblems are numbered
    /// from 1, so their index is the number minus 1.
    /// </summary>
    readonly Toggle[] camps,
        grounds,
        emblems;
    (int Camp, int Ground, int Emblem) chosen = (0, 1, 1);

    public PopClanBadgeSelect()
    {
        // All camp cells use the same picture and differ only in the tint that ShowChosen gives
        // them.
        camps = CreateCells("Camp", 0, ClanBadge.Colours.Length, _ => "icons/clan-badge-1", camp => chosen.Camp = camp);
        grounds = CreateCells("Ground", 1, ClanBadge.GroundCount, ground => $"icons/clan-badge-{ground}", ground => chosen.Ground = ground);
        emblems = CreateCells("Emblem", 1, ClanBadge.EmblemCount, emblem => $"icons/clan-emblem-{emblem}", emblem => chosen.Emblem = emblem);
    }

    /// <summary>
    /// Packs the three numbers into the text form that SelectBadge takes apart again with
    /// ClanBadge.Read.
    /// </summary>
    string Chosen => ClanBadge.Write(chosen.Camp, chosen.Ground, chosen.Emblem);

    /// <param name="whenChosen">Receives the new badge. Not called if the player cancels.</param>
    public static void Ask(string badge, Action<string> whenChosen)
    {
        var window = UIMainController.Window<PopClanBadgeSelect>();
        window.SelectBadge(badge);
        window.OpenPopup(answer =>
        {
            // Closing by the escape or close button answers with Skip, so only the OK button gets
            // past this check.
            if (answer is { CallbackType: PopupCallbackType.Accepted, CustomData: string text })
                whenChosen(text);
        });
    }

    public override void TryCloseWindowByEscapeButton() => CloseWindow(PopupCallbackType.Skip);

    public override void CloseWindow()
    {
        // Ends a roll that is still running, which would otherwise go on changing cells and
        // playing ticks after the window has closed.
        StopRoutines();
        base.CloseWindow();
    }

    protected internal override void Layout() =>
        Show(
            new PopupPanel("clan.badge")
            {
                Gap = 24,
                Children =
                [
                    new Row(70)
                    {
                        Children =
                        [
                            new KitIconButton(ButtonColour.Orange, "icons/refresh")
                            {
                                Name = "Roll",
                                WhenClicked = () =>
                                {
                                    // Ends an earlier roll first, so that two rolls never
                                    // overwrite each other's badges.
                                    StopRoutines();
                                    Run(Roll());
                                },
                            },
                            badge,
                            new Column(CellGap) { Children = [.. camps] },
                        ],
                    },
                    new Grid(grounds.Length, CellGap) { Children = [.. grounds] },
                    new Grid(grounds.Length, CellGap) { Children = [.. emblems] },
                    new KitButton(ButtonColour.Green, "Button.OK")
                    {
                        WhenClicked = () => CloseWindow(new PopupCallbackParameters(PopupCallbackType.Accepted, Chosen)),
                    },
                ],
            }
        );

    protected override void OnCloseButtonClick() => CloseWindow(PopupCallbackType.Skip);

    Toggle[] CreateCells(string name, int first, int count, Func<int, string> picture, Action<int> choose)
    {
        // Each call makes its own group, so choosing an emblem leaves the camp and the ground as
        // they are.
        var group = new ToggleGroup();
        return
        [
            .. Enumerable
                .Range(first, count)
                .Select(number =>
                {
                    var cell = new Toggle("kit/row-own", "kit/row")
                    {
                        Name = $"{name} {number}",
                        Size = new(CellSide),
                        Group = group,
                        Children = [new KitIcon(picture(number), IconSide) { Y = 3 }],
                    };
                    // Raised for taps and also when SelectBadge sets IsOn. That is why stopping a
                    // roll hangs on Clicked instead: here, a roll would stop itself with its first
                    // badge.
                    cell.Changed += isOn =>
                    {
                        // The cell that loses the selection reports a change too, and must not
                        // overwrite the new choice.
                        if (!isOn)
                            return;
                        choose(number);
                        ShowChosen();
                    };
                    // A choice ends the search for a random badge, which would otherwise replace it.
                    cell.Clicked += StopRoutines;
                    return cell;
                }),
        ];
    }

    void SelectBadge(string text)
    {
        var (camp, ground, emblem) = ClanBadge.Read(text);
        // Turning the cells on is enough, because their Changed handlers update the choice and the
        // preview. Camp 2, ground 1 and emblem 3 turn on camps[2], grounds[0] and emblems[2]. A
        // number without a cell throws here.
        camps[camp].IsOn = grounds[ground - 1].IsOn = emblems[emblem - 1].IsOn = true;
    }

    void ShowChosen()
    {
        badge.Show(Chosen);
        for (int camp = 0; camp < camps.Length; camp++)
            Tint(camps[camp], camp);
        // Grounds take the chosen camp's colour, so they must be tinted again whenever the camp
        // changes. Emblems keep their own colours.
        foreach (var ground in grounds)
            Tint(ground, chosen.Camp);

        // Relies on the order of the cell's children: the first must be an Image, or the cast
        // throws.
        static void Tint(SceneObject cell, int camp) => ((Image)cell.Children[0]).Tint = ClanBadge.Colours[camp];
    }

    IEnumerator<Wait> Roll()
    {
        float seconds = FirstRollSeconds;
        for (int roll = 0; roll < Rolls; roll++, seconds *= SlowdownFactor)
        {
            SelectBadge(ClanBadge.CreateRandom());
            AudioManager.PlayUISound("wheel_tick");
            yield return Wait.Seconds(seconds);
        }
        // Reached only if the roll runs to its end; a tap on a cell or a new roll skips this
        // flourish.
        badge.ScaleFrom(1.25f, .4f).Ease(Ease.OutBack);
        AudioManager.PlayUISound("taskhit");
    }
}
