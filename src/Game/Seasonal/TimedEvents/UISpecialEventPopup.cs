using Hopreel.Common.Gifts;
using Hopreel.Game.Shop.Offers;

namespace Hopreel.Game.Seasonal.TimedEvents;

/// <summary>A special event on a little stage, with what it is made of and how long it runs. Gifts that the player has reached come by themselves.</summary>
public sealed class UISpecialEventPopup : UIPopupWindow
{
    readonly OfferStage stage = new();
    readonly Caption text = PopupPanel.Paragraph();
    readonly Column parts = new(gap: 24);
    readonly EndsIn time;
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
        if (SpecialEventsController.RunOf(item) is { viewedStartCutscene: false } run)
        {
            run.viewedStartCutscene = true;
            StorageController.Instance!.SaveAll();
        }
        ShowParts();
        Run(GiveReached());
    }

    protected internal override void Layout() => Show(panel = new PopupPanel { Gap = 28, Children = [stage, text, parts, time] });

    protected override void OnUpdate() => time.Active = SpecialEventsController.SecondsLeft(item) != null;

    void ShowParts()
    {
        parts.DestroyChildren();
        if (SpecialEventsController.RunOf(item) is not { } run) return;
        foreach (var part in item.parts) parts.Add(part.CreateView(run));
    }

    IEnumerator<Wait> GiveReached()
    {
        yield return Wait.Until(IsWindowCompletelyOpen);
        while (SpecialEventsController.GiftOf(item) is { } gift)
        {
            bool isTaken = false;
            UIMainController.Window<UIOpenGiftBoxPopup>()
                .Open(gift.Give(SpecialEventsController.RunOf(item)!), SkeletalTitle.TitleType.Rewards, gift.pack.box, () => isTaken = true);
            yield return Wait.Until(() => isTaken);
            if (SpecialEventsController.RunOf(item) != null) ShowParts();
        }
        // All has been given: there is nothing left to promise.
        if (SpecialEventsController.RunOf(item) == null) CloseWindow();
    }
}
