using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Game.Slot.View;

/// <summary>The player's level at the foot of the machine. It fills with every spin, and a new level is celebrated.</summary>
sealed class LevelBar : SceneObject
{
    const float BarWidth = 430, StarSide = 118, FillSeconds = .5f, RibbonY = 1010, ShownSeconds = 2.2f;

    readonly SlotController slot;
    readonly KitBar bar = new(BarWidth, BarColour.Violet) { X = 30, Height = 58 };
    readonly KitIcon star = new("icons/stars", StarSide) { X = -BarWidth / 2 };
    readonly Label number = new("1", Styles.Number with { Size = 46, OutlineColour = Styles.Brown, Outline = 5 }) { Y = -6 };

    public LevelBar(SlotController slot)
    {
        this.slot = slot;
        Name = "Level";
        Add(bar, star);
        star.Add(number);
        slot.EndSpinEvent += Follow;
    }

    SlotLevel Level => slot.MPlayer.Level;

    protected override void OnEnable()
    {
        if (!StorageController.HasSave) return;
        Show();
        // A mini-game has hidden the bar meanwhile.
        if (Level.Rewards.Count > 0) Run(Celebrate());
    }

    void Show()
    {
        number.Text = $"{Level.Level}";
        bar.Value = Level.Progress;
    }

    void Follow()
    {
        if (!IsActive) return;
        bool isNew = Level.Rewards.Count > 0;
        Tweens.Value(bar.Value, isNew ? 1 : Level.Progress, FillSeconds, value => bar.Value = value, bar);
        if (isNew) Run(Celebrate());
    }

    IEnumerator<Wait> Celebrate()
    {
        yield return Wait.Seconds(FillSeconds);
        // One fanfare at a time.
        yield return Wait.Until(() => !slot.SlotEvents.MiniGameStarted && slot.CurrentState != slot.winState);
        Show();
        star.ScaleFrom(1.8f, .6f).Ease(Ease.OutElastic);
        var ribbon = Add(new SkeletalTitle { Y = RibbonY });
        ribbon.SetData(Language.Get("Slot.Level", Level.Level), skin: "congratulations");
        ribbon.RunTitleSkeletal(sound: "level_up");
        Add(Sparkle.Confetti()).Y = RibbonY / 2;
        star.Add(Sparkle.StarBurst());
        foreach (var reward in Level.Rewards) UIAnimationAssistant.main.Fly(reward, star.WorldPosition);
        Level.Rewards.Clear();
        ribbon.ScaleTo(0, .25f).Delay(ShownSeconds).Ease(Ease.InBack).OnComplete(ribbon.Destroy);
    }
}
