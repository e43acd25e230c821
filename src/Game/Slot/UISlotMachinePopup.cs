/*
 * Connects the slot machine to what the player sees and hears. Opening the window starts the
 * machine's music and resets the win panel; closing it brings back the map's music. In between,
 * CreateWindow's handlers turn the slot's events into bulb moods, the line display, the count of
 * coins won and the celebration of big wins. The body's visibility comes from GameController
 * through an event that is followed only while the window is enabled.
 */
using Hopreel.Engine.Motion;
using Hopreel.Game.Core.Startup;
using Hopreel.Game.Core.State;
using Hopreel.Game.Ui.Audio;
using Hopreel.Game.Ui.Rewards;
using Hopreel.Game.Ui.Visual;
using Hopreel.Game.Ui.Windows;

namespace Hopreel.Game.Slot;

/// <summary>The slot screen: shows what the machine tells, and hides its body while a mini-game is played.</summary>
public sealed partial class UISlotMachinePopup : UIPopupWindow
{
    /// <summary>Seconds in which the win panel counts up.</summary>
    const float CountingTime = .8f;

    /// <summary>Coins from which a win is celebrated; and how many of them each thrown coin stands for.</summary>
    const int BigWin = 500, CoinsPerThrown = 12, MostThrown = 80;

    Tween? counting;
    /// <summary>
    /// The number now on the win panel. It is updated during the count, so that the next count can
    /// start from it.
    /// </summary>
    int shownWin;

    public override void OpenWindow()
    {
        base.OpenWindow();
        AudioManager.Instance?.PlayGameMusic(map: false);
        SlotMachineAnalyiticsController.Instance?.OnWakeUpMachine();
        GameController.Instance?.InvokeSlotMachineBodyChanged(true);
        // Clears a win left from the last visit and shows the good luck text.
        ShowWinCoins(0);
    }

    public override void CloseWindow()
    {
        Report(new(PopupCallbackType.None));
        base.CloseWindow();
        AudioManager.Instance?.StopSpinLoopSound();
        AudioManager.Instance?.PlayGameMusic(map: true);
        SlotMachineAnalyiticsController.Instance?.LeftMachine(true, 2);
    }

    /// <summary>Nothing behind is drawn while the machine fills the screen.</summary>
    public override void SwitchState(WindowState state)
    {
        base.SwitchState(state);
        // Only the Open state hides the map. In all other states it is visible, so it can be seen
        // behind the window's fade.
        if (App.Scenes.Get(SceneNames.Map) is { } map) map.Opacity = state == WindowState.Open ? 0 : 1;
    }

    protected override void CreateWindow()
    {
        base.CreateWindow();
        slot.StartSpinEvent += () => Cheer(BulbMood.Running);
        slot.AnyWinShowEvent += () =>
        {
            Cheer(BulbMood.Cheering);
            // A line counts as won when its win is not null; one such line is enough.
            cabinet.ShowLine(slot.winController.linesController.Lines.Any(line => line.win != null));
        };
        slot.WinShowCancelEvent += () =>
        {
            Cheer(BulbMood.Calm);
            cabinet.ShowLine(false);
        };
        slot.GoldWinShowEvent += Celebrate;
        // Assigned, not added: this replaces any handler set before.
        slot.SlotEvents.FlyCarrots = carrots => UIAnimationAssistant.main.TryShowFlyCarrotsRewardsWithData(carrots);
        slot.MPlayer.ChangeWinCoinsEvent += ShowWinCoins;
        slot.controls.ChangeAutoSpinModeEvent += auto => spinButton.Auto = auto;
        slot.controls.BetRefusedEvent += TellNoCarrots;
    }

    protected override void OnEnable()
    {
        if (GameController.Instance is { } game) game.OnSlotMachineBodyShowChanged += ShowBody;
    }

    /// <summary>
    /// Mirrors OnEnable. Without it, GameController would keep calling this window, and enabling it
    /// again would make ShowBody run twice.
    /// </summary>
    protected override void OnDisable()
    {
        if (GameController.Instance is { } game) game.OnSlotMachineBodyShowChanged -= ShowBody;
    }

    void ShowBody(bool shown) => body.Active = shown;

    void Cheer(BulbMood mood) => cabinet.Mood = mood;

    /// <summary>
    /// Wins under 500 coins get no celebration. A win of 500 throws 500 / 12 = 41 coins, rounded
    /// down; from 960 on, the number stays at 80.
    /// </summary>
    void Celebrate(int coins)
    {
        if (coins < BigWin) return;
        coinShower.Jump(Math.Min(coins / CoinsPerThrown, MostThrown));
        bigWin.RunTitleSkeletal(() => bigWin.ScaleTo(0, .25f).Ease(Ease.InBack));
    }

    /// <summary>
    /// Zero resets the panel at once. Any other amount counts on from the number shown: if 200
    /// arrives while the panel stands at 90, it runs from 90 to 200.
    /// </summary>
    void ShowWinCoins(int coins)
    {
        // Stops the running count first, or two counts would write to the same text in turn.
        counting?.Kill();
        if (coins == 0)
        {
            shownWin = 0;
            cabinet.WinText.Text = Language.Get("Slot.GoodLuck");
            return;
        }
        counting = Tweens.Value(shownWin, coins, CountingTime, value =>
        {
            shownWin = (int)value;
            cabinet.WinText.Text = Language.Get("Slot.Win", shownWin);
        }, this);
    }

    static void TellNoCarrots()
    {
        // Without a window of this type under that name, the refused bet brings no message.
        if (UIMainController.Instance.GetWindow<UIInformationWindowPopup>("InformationTextPopup") is not { } message) return;
        message.SetData(Language.Get("LostConnectionPopup.limitedCarrots"));
        message.OpenPopup();
    }
}
