/*
 * Builds a tester's panel whose controls act directly on the running game, its save and its time.
 * Layout creates and connects the controls, OpenWindow refreshes the values that can change
 * between openings, and OnUpdate keeps the displayed time current. Give and SetCurrency change the
 * goods picked by Chosen and then save, while level changes and stored saves go through TestSaves,
 * which switches the game to the resulting save. Loading a save and forgetting the secrets go
 * through Ask first. The goods and spin lists turn a position into a value, so the order of their
 * options matters.
 */
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Developer;

/// <summary>
/// Lets testers reach any situation quickly: changes goods, level and day, sets the result of spins, opens any window and loads test saves.
/// </summary>
public sealed class TestPopup : UIBaseWindow
{
    const float FullWidth = PopupPanel.ContentWidth,
        Gap = 12,
        FieldWidth = 170,
        ButtonWidth = 150,
        ThirdWidth = (FullWidth - 2 * Gap) / 3;

    /// <summary>All goods that have a use at the fair. Boosters are left out, because they are for puzzles.</summary>
    static readonly Goods[] allGoods =
    [
        .. Goods.All.Where(goods => goods.Currency != null || goods.IsTimed || goods == Goods.Hearts || goods == Goods.SeasonPass),
    ];

    readonly KitDropDown goodsDropDown = CreateDropDown(FullWidth - FieldWidth - Gap, "Goods"),
        windowDropDown = CreateDropDown(FullWidth - ButtonWidth - Gap, "Window");
    readonly KitDropDown spinDropDown = CreateDropDown(FullWidth, "Spin"),
        savesDropDown = CreateDropDown(FullWidth - 2 * (ButtonWidth + Gap), "Save");
    readonly KitField currencyInput = Number("Amount", "1000"),
        levelInput = Number("Level", "10");
    readonly Label day = new("", Styles.Small) { Width = FullWidth, Height = 76 };
    readonly KitSwitch logSwitch = new() { Name = "LogFile" },
        eventSwitch = new() { Name = "Events" };

    /// <summary>
    /// Has no null check, because OpenWindow keeps the window closed until a controller exists and
    /// its game has started.
    /// </summary>
    static GameController Game => GameController.Instance;

    /// <summary>
    /// The selected position is an index into allGoods. A negative one, which Array.IndexOf yields
    /// in Layout if Carrots is not in the list, falls back to the first goods.
    /// </summary>
    Goods Chosen => allGoods[Math.Max(0, goodsDropDown.Selected)];

    public override void OpenWindow()
    {
        // Does not open before the save is loaded, because there is nothing to change until then.
        if (!GameSettings.GodFingerEnabled || GameController.Instance is not { GameStarted: true })
            return;
        // Read again at each opening, because saves, switches and level can change while the
        // window is closed.
        savesDropDown.Options = TestSaves.Names;
        savesDropDown.Selected = 0;
        (logSwitch.IsOn, eventSwitch.IsOn) = (LogFile.HasAllMessages, AnalyticsController.LogEnable);
        levelInput.Text = $"{Game.Level}";
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        // Must keep the order of allGoods, because Chosen looks up the goods by position. For
        // timed goods, the amount in the field counts seconds.
        goodsDropDown.Options = [.. allGoods.Select(goods => goods.IsTimed ? $"{goods.Name}, seconds" : goods.Name)];
        goodsDropDown.Selected = Array.IndexOf(allGoods, Goods.Carrots);
        windowDropDown.Options = [.. HopreelGame.Features.SelectMany(feature => feature.Windows).Select(window => window.Name).Order(StringComparer.Ordinal)];
        windowDropDown.Selected = 0;
        spinDropDown.Options = ["Spins as they come", .. Enum.GetValues<Symbols>().Where(IsOnReels).Select(symbol => $"Every spin: three {symbol}")];
        // Position 0 stands for no forced symbol, so a symbol's position is its number plus one:
        // number 2 is at position 3, and choosing position 3 gives number 2 again. This holds only
        // while the symbols on the reels are numbered from 0 without gaps.
        spinDropDown.Selected = DdaController.ForcedSymbol is { } forced ? (int)forced + 1 : 0;
        spinDropDown.Changed += index => DdaController.ForcedSymbol = index > 0 ? (Symbols)(index - 1) : null;
        logSwitch.Clicked += () => LogFile.HasAllMessages = logSwitch.IsOn;
        eventSwitch.Clicked += () => AnalyticsController.LogEnable = eventSwitch.IsOn;

        var panel = new PopupPanel
        {
            Gap = 18,
            Children =
            [
                Line(goodsDropDown, currencyInput),
                Line(
                    ActionButton("Give", () => Give(Amount(currencyInput)), ThirdWidth),
                    ActionButton("Take", () => Give(-Amount(currencyInput)), ThirdWidth),
                    ActionButton("Set", SetCurrency, ThirdWidth)
                ),
                Line(Word("Level"), levelInput, ActionButton("Go", () => TestSaves.SetLevel(Amount(levelInput)))),
                day,
                Line(
                    ActionButton(
                        "Next day",
                        () => JumpTo(DateTimeUtils.GetCurrentLocalDate24HourTimeUtc() - (int)App.Clock.WallClock.Offset.TotalSeconds),
                        ThirdWidth
                    ),
                    ActionButton("Next week", () => JumpTo(DateTimeUtils.GetCurrentWeekEndingTime()), ThirdWidth),
                    ActionButton("Next month", () => JumpTo(DateTimeUtils.GetNextMonthStartingTime()), ThirdWidth)
                ),
                Line(
                    ActionButton("Slow", () => AppUtils.SetTimeScale(.2f), ThirdWidth),
                    ActionButton("Usual speed", () => AppUtils.SetTimeScale(1), ThirdWidth),
                    ActionButton("Fast", () => AppUtils.SetTimeScale(4), ThirdWidth)
                ),
                spinDropDown,
                Line(windowDropDown, ActionButton("Open", OpenChosen)),
                Line(savesDropDown, ActionButton("Load", AskToLoad), ActionButton("Keep", KeepSave)),
                Line(Word("All messages in Log.txt"), logSwitch),
                Line(Word("Events in the log"), eventSwitch),
                ActionButton("Forget this device's secrets", AskToForget, FullWidth),
            ],
        };
        panel.Ribbon.Title.Text = "Backstage";
        Show(panel);
    }

    /// <summary>
    /// Rebuilds the text in every update while visible, so a jump in time shows up without the
    /// buttons having to report it.
    /// </summary>
    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (IsWindowVisible())
            day.Text =
                $"At the fair it is {DateTimeUtils.UnixTimeToDateTime(DateTimeUtils.GetCurrentLocalTime()):dddd, yyyy-MM-dd HH:mm}\nCups and offers keep to the real day";
    }

    /// <summary>
    /// Adds the amount to the chosen goods, or takes it away if negative, then saves at once.
    /// </summary>
    void Give(int amount)
    {
        // Hearts can only be taken one by one here, and no more than the player has: taking 10
        // from 3 hearts runs the loop 3 times. Giving hearts goes to the last branch, as for timed
        // goods.
        if (Chosen == Goods.Hearts && amount < 0)
            for (int i = Math.Min(-amount, Game.GetHearts()); i > 0; i--)
                Game.RemoveOneHeart();
        else if (Chosen.Currency is { } type)
            Game.SetCurrency((int)Math.Min((long)Game.GetCurrency(type) + amount, int.MaxValue), type);
        else
            Chosen.Give(Game, amount);
        StorageController.Instance.SaveAll();
    }

    /// <summary>
    /// Replaces the amount instead of adding to it, so an empty field sets 0. Goods without a
    /// currency, such as timed ones, stay as they are.
    /// </summary>
    void SetCurrency()
    {
        if (Chosen.Currency is not { } type)
            return;
        Game.SetCurrency(Amount(currencyInput), type);
        StorageController.Instance.SaveAll();
    }

    // Moves the game's time forward by changing the latest time in the save, because the game's time is never earlier than that. The game's time then
    // stands still. It returns to the real time when the next real day begins.
    static void JumpTo(int time) => StorageController.Progress.LatestTime = time;

    /// <summary>
    /// Calls just OpenWindow, so preparation that a window does elsewhere, such as SetData in
    /// UIEpisodeUnlockPopup.Open, does not happen. If LoadWindow returns null, nothing opens.
    /// </summary>
    void OpenChosen()
    {
        string name = windowDropDown.Options[windowDropDown.Selected];
        CloseWindow();
        UIMainController.Instance.LoadWindow(name)?.OpenWindow();
    }

    void AskToLoad()
    {
        if (savesDropDown.Selected < 0)
            return;
        // Taken before the question, so that the save loaded is the one named in it. If it cannot
        // be read, TestSaves.Load logs that and the current game goes on.
        string name = savesDropDown.Options[savesDropDown.Selected];
        Ask($"Go on from \"{name}\"?", "It takes the place of this game, here and on the game server. \"Keep\" keeps this one first.", () =>
            TestSaves.Load(name)
        );
    }

    void KeepSave()
    {
        // The list shows an earlier state of the folder, so it is read again before the new name
        // is looked up. Selecting that name lets "Load" return to this moment.
        string kept = TestSaves.StoreCurrent();
        savesDropDown.Options = TestSaves.Names;
        savesDropDown.Selected = savesDropDown.Options.ToList().IndexOf(kept);
    }

    static void AskToForget() => Ask("Forget the secrets?", "The game server then takes this device for a new player.", LocalStorage.Instance.ClearKeyChain);

    /// <summary>
    /// Runs the action only if the answer is Accepted; any other answer changes nothing.
    /// </summary>
    static void Ask(string title, string text, Action accepted) =>
        UIAlertWindowPopup.Ask(
            new()
            {
                TitleText = title,
                DescriptionText = text,
                TemplateType = 1,
            },
            answer =>
            {
                if (answer.CallbackType == PopupCallbackType.Accepted)
                    accepted();
            }
        );

    /// <summary>
    /// Both limits are excluded, so neither Any nor End is offered as a symbol.
    /// </summary>
    static bool IsOnReels(Symbols symbol) => symbol is > Symbols.Any and < Symbols.End;

    /// <summary>
    /// An empty field counts as 0. For the level, TestSaves.SetLevel then raises that to 1.
    /// </summary>
    static int Amount(KitField field) => int.TryParse(field.Text, out int amount) ? amount : 0;

    static KitDropDown CreateDropDown(float width, string name) => new(width) { Name = name };

    /// <summary>
    /// Accepts digits only, so there is no minus sign and taking needs its own button. Nine digits
    /// reach at most 999,999,999, which fits an int, also when negated.
    /// </summary>
    static KitField Number(string name, string text) =>
        new(FieldWidth)
        {
            Name = name,
            Text = text,
            MaxLength = 9,
            ValidateCharacter = (_, _, typed) => char.IsAsciiDigit(typed) ? typed : null,
        };

    static Label Word(string text) => new(text, Styles.Body);

    static KitSmallButton ActionButton(string word, Action clicked, float width = ButtonWidth) => DeveloperFeature.Button(word, clicked, width);

    /// <summary>
    /// Puts a spacer after each label, so that the controls behind it move to the right: a label, a
    /// field and a button become label, spacer, field, button.
    /// </summary>
    static Row Line(params SceneObject[] parts)
    {
        var line = new Row(Gap) { Width = FullWidth };
        foreach (var part in parts)
        {
            line.Add(part);
            if (part is Label)
                line.Add(new Spacer());
        }
        return line;
    }
}
