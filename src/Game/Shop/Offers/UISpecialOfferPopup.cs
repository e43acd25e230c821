/*
 * Presents an offer on a curtained stage, with a single large view for one pack or a row for each
 * of several. SetData fills the window through ShowOffer, which needs the panel from Layout, and
 * OpenWindow then opens the stage.
 */
namespace Hopreel.Game.Shop.Offers;

/// <summary>Shows an offer: its stage, its packs with their prices, and the time left. When the offer ends, the curtain closes.</summary>
public sealed class UISpecialOfferPopup : UIBaseSpecialOfferPopup
{
    /// <summary>Seconds that the closed curtain stays visible.</summary>
    const float ClosedCurtainSeconds = .6f;

    readonly OfferStage stage = new();
    readonly Caption text = PopupPanel.Paragraph();
    readonly Column packs = new(gap: 16);
    readonly EndsIn time;
    PopupPanel panel = null!;

    public UISpecialOfferPopup() => time = new(() => Offer?.SecondsLeft);

    public override void OpenWindow()
    {
        base.OpenWindow();
        stage.Open();
    }

    protected internal override void Layout() => Show(panel = new PopupPanel { Gap = 28, Children = [stage, text, packs, time] });

    /// <summary>
    /// Turns the packs on again, because CloseCurtain turns them off and the same window may show
    /// another offer later.
    /// </summary>
    protected override void ShowOffer(SpecialOffer offer, SpecialOfferSO look)
    {
        (panel.Ribbon.Title.Key, text.Key) = (look.titleTextKey, look.descriptionTextKey);
        (packs.Interactable, time.Active) = (true, offer.SecondsLeft != null);
        stage.Show(look);
        packs.DestroyChildren();
        if (offer.Packs is [var only])
            packs.Add(new SinglePackView(only, CloseWindow));
        else
            foreach (var pack in offer.Packs)
                packs.Add(new UISpecialOfferElement(pack, CloseWindow));
    }

    /// <summary>
    /// Replaces the immediate closing of the base class. SetData stops routines first, so a curtain
    /// still closing for an old offer does not close the window on a new one.
    /// </summary>
    protected override void End() => Run(CloseCurtain());

    IEnumerator<Wait> CloseCurtain()
    {
        packs.Interactable = false;
        stage.Close();
        yield return Wait.Seconds(OfferStage.CurtainSeconds + ClosedCurtainSeconds);
        CloseWindow();
    }
}
