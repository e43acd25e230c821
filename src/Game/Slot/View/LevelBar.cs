using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// The player's level, below the slot machine: a bar that fills with each spin, and what
/// the next level brings. Celebrates a new level together with the feature that it unlocks.
/// </summary>
sealed class LevelBar : SceneObject
{
    const float BarWidth = 430,
        StarSide = 118,
        FillSeconds = .5f,
        RibbonY = 102,
        ConfettiY = -500,
        RibbonSeconds = 2.2f,
        HideSeconds = .25f;

    /// <summary>Position of the sign for an unlocked feature, relative to the ribbon above it.</summary>
    const float OpenedY = -230;

    const float OpenedScale = 1.7f,
        OpenedTextWidth = 460;

    /// <summary>If a new level unlocks a feature, the celebration is this many seconds longer, so that the player can read the sign.</summary>
    const float ReadingSeconds = 1.5f;

    const float BarX = 30,
        PrizeSide = 104,
        PrizeY = 10;

    readonly SlotController slot;
    readonly KitBar bar = new(BarWidth, BarColour.Violet) { X = BarX, Height = 58 };
    readonly SceneObject prize = new("Prize") { X = BarX + BarWidth / 2, Y = PrizeY };
    readonly KitIcon star = new("icons/stars", StarSide) { X = -BarWidth / 2 };
    readonly Label number = new("1", Styles.Number with { Size = 46, OutlineColour = Styles.Brown, Outline = 5 }) { Y = -6 };

    SkeletalTitle? ribbon;

    public LevelBar(SlotController slot)
    {
        this.slot = slot;
        Name = "Level";
        Add(bar, star, prize);
        star.Add(number);
        slot.EndSpinEvent += ShowSpinProgress;
        // If the player starts a spin during the celebration, they can read the ribbon until the first reel stops.
        slot.ReelStopEvent += reel =>
        {
            if (reel == 0)
                HideRibbon();
        };
    }

    /// <summary>Raised when the celebration of a new level begins. The argument is the length of the celebration in seconds.</summary>
    public event Action<float>? CelebrationBegan;

    SlotLevel Level => slot.MPlayer.Level;

    protected override void OnEnable()
    {
        if (!StorageController.HasSave)
            return;
        // Celebrates a new level now if a mini-game hid the bar before the celebration could begin. The bar shows the new level only then.
        if (Level.Rewards.Count > 0)
            Run(Celebrate());
        else
            Show();
    }

    protected override void OnDisable()
    {
        slot.IsCelebratingLevel = false;
        // Otherwise, the ribbon would be there again when the player returns to the machine.
        ribbon?.Destroy();
    }

    void Show()
    {
        number.Text = $"{Level.Level}";
        bar.Value = Level.Progress;
        prize.DestroyChildren();
        if (GetUnlockedFeature(Level.Level + 1) is { } feature)
            prize.Add(new KitIcon(feature.Icon, PrizeSide));
        else
            prize.Add(new PackIcon(SlotLevel.RewardOf(Level.Level + 1), PrizeSide));
    }

    static FeatureEntrance? GetUnlockedFeature(int level) => UIGameWindow.Instance?.FindFeatureOpeningAt(level);

    void ShowSpinProgress()
    {
        if (!IsActiveInTree)
            return;
        bool isNew = Level.Rewards.Count > 0;
        bar.GrowTo(isNew ? 1 : Level.Progress, FillSeconds);
        if (isNew && !slot.IsCelebratingLevel)
            Run(Celebrate());
    }

    IEnumerator<Wait> Celebrate()
    {
        slot.IsCelebratingLevel = true;
        yield return Wait.Seconds(FillSeconds);
        // Waits until the reels stand still and their win has been shown, so that there is one fanfare at a time. Also waits
        // while something hides the machine, because the player would miss the celebration.
        yield return Wait.Until(() => !slot.ReelsSpin && slot.IsVisible);
        int first = Level.FirstNewLevel,
            last = Level.Level;
        var newLevels = Enumerable.Range(first, last - first + 1);
        // If several levels were reached at once, any of them may have brought a gift box. The last box is shown.
        if (newLevels.Select(static level => SlotLevel.RewardOf(level).box).LastOrDefault(static box => box != "") is { } box)
        {
            var treasure = UIMainController.Window<UITresureFlyPopup>();
            treasure.OpenPopup(box, Level.Rewards);
            Level.Rewards.Clear();
            yield return Wait.Until(() => !treasure.IsWindowVisible());
        }
        Show();
        star.ScaleFrom(1.8f, .6f).Ease(Ease.OutElastic);
        // The ribbon is added to the bar's parent, because it belongs in front of the reels, whose distance from the bar depends on the window's height.
        ribbon = Parent!.Add(new SkeletalTitle { Y = RibbonY });
        ribbon.SetData(Language.Get("HUD.Level", first < last ? $"{first}–{last}" : last), skin: "congratulations");
        ribbon.RunTitleSkeletal(sound: "level_up");
        ribbon.Add(Sparkle.Confetti()).Y = ConfettiY;
        star.Add(Sparkle.StarBurst());
        foreach (var reward in Level.Rewards)
            UIAnimationAssistant.main.Fly(reward, prize.WorldPosition);
        Level.Rewards.Clear();
        float shown = RibbonSeconds;
        if (newLevels.Select(GetUnlockedFeature).LastOrDefault(static feature => feature != null) is { } opened)
        {
            var icon = ribbon.Add(
                new RoundIcon(opened.Icon, opened.TextKey)
                {
                    Y = OpenedY,
                    Scale = 0,
                    Touchable = false,
                }
            );
            (icon.Tag.Touchable, icon.Tag.Width) = (false, OpenedTextWidth);
            icon.Tag.Words.SetText(() => Language.Get(opened.ShouldShow() ? "Slot.Opened" : "Slot.OpensSoon", Language.Get(opened.TextKey)));
            icon.ScaleTo(OpenedScale, .4f).Delay(.4f).Ease(Ease.OutBack);
            shown += ReadingSeconds;
        }
        CelebrationBegan.Raise(shown);
        HideRibbon(shown);
    }

    void HideRibbon(float delay = 0)
    {
        if (ribbon.OrNull() is not { } leaving)
            return;
        leaving.KillTweens();
        leaving
            .ScaleTo(0, HideSeconds)
            .Delay(delay)
            .Ease(Ease.InBack)
            .OnComplete(() =>
            {
                leaving.Destroy();
                slot.IsCelebratingLevel = false;
            });
    }
}
