using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>
/// The window of a special event: a small stage, the elements of the event and the time left. When the window opens, the player gets the gifts that they
/// have reached.
/// </summary>
public sealed class UISpecialEventPopup : UIPopupWindow
{
    const float ButtonWidth = 460;

    /// <summary>Seconds in which the player can read about a new event before a gift box covers the window.</summary>
    const float ReadingSeconds = 3;

    readonly OfferStage stage = new();
    readonly Caption text = PopupPanel.Paragraph();
    readonly Column parts = new(gap: 24);
    readonly EndsIn time;
    readonly KitButton play = new(ButtonColour.Orange, "Button.Play", ButtonWidth);
    PopupPanel panel = null!;
    SpecialEventItem item = new();

    public UISpecialEventPopup() => time = new(() => SpecialEventsController.SecondsLeft(item));

    public static void Open(SpecialEventItem item)
    {
        var popup = UIMainController.Window<UISpecialEventPopup>();
        popup.item = item;
        (popup.panel.Ribbon.Title.Key, popup.text.Key) = (item.look.titleTextKey, item.look.descriptionTextKey);
        popup.stage.Show(item.look);
        popup.OpenWindow();
    }

    public override void OpenWindow()
    {
        base.OpenWindow();
        stage.Open();
        float giftDelay = 0;
        if (SpecialEventsController.GetProgress(item) is { viewedStartCutscene: false } progress)
        {
            giftDelay = ReadingSeconds;
            progress.viewedStartCutscene = true;
            StorageController.Instance.SaveAll();
        }
        ShowParts();
        Run(GiveReachedGifts(giftDelay));
    }

    /// <summary>Closes the window. Gifts that the player has reached but not got wait until it opens again.</summary>
    public override void CloseWindow()
    {
        StopRoutines();
        base.CloseWindow();
    }

    protected internal override void Layout()
    {
        play.Clicked += Play;
        Show(panel = new PopupPanel { Gap = 28, Children = [stage, text, parts, time, play] });
    }

    // After the end of the event, shows only what the player has reached, because there are no more gifts to earn.
    protected override void OnUpdate()
    {
        time.Active = SpecialEventsController.SecondsLeft(item) != null;
        text.Active = play.Active = SpecialEventsController.IsEventRunning(item);
    }

    // Opens the slot machine, where players gain levels.
    void Play()
    {
        CloseWindow();
        UIGameWindow.Instance!.OnSlotMachineButtonClick();
    }

    void ShowParts()
    {
        parts.DestroyChildren();
        if (SpecialEventsController.GetProgress(item) is not { } progress)
            return;
        foreach (var part in item.parts)
            parts.Add(part.CreateView(progress));
    }

    // Shows which gifts the player has got by now. Leaves the other parts, because the bar would grow from zero again.
    void UpdateGifts(EventData.SEvent progress)
    {
        int place = item.parts.FindIndex(static part => part is RewardPart);
        parts.Children[place].Destroy();
        parts.Insert(place, item.parts[place].CreateView(progress));
    }

    IEnumerator<Wait> GiveReachedGifts(float delay)
    {
        yield return Wait.Until(IsWindowCompletelyOpen);
        yield return Wait.Seconds(delay);
        while (SpecialEventsController.GetNextGift(item) is { } gift)
        {
            bool isTaken = false;
            var rewards = gift.Give(SpecialEventsController.GetProgress(item)!);
            UIMainController.Window<UIOpenGiftBoxPopup>().Open(rewards, SkeletalTitle.TitleType.Rewards, gift.pack.box, () => isTaken = true);
            // Waits until the gifts have landed, because the next box would darken their counters.
            yield return Wait.Until(() => isTaken && UIGameWindow.Instance!.TopContainerForFlyingTrans.Children.Count == 0);
            if (SpecialEventsController.GetProgress(item) is { } progress)
                UpdateGifts(progress);
        }
        // Closes the window when the player has got all gifts or the event has ended, because there is nothing more to show.
        yield return Wait.Until(() => SpecialEventsController.GetProgress(item) == null);
        CloseWindow();
    }
}
