using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Game.Shop;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>A notice on the map's notice board that offers the season's golden ticket until the player has it. A tap opens the offer.</summary>
sealed class UIBannerVintoPass : Notice
{
    const float FaceSide = 70,
        FaceY = 3;

    public UIBannerVintoPass()
        : base("pass/golden-ticket", "Notice.Pass")
    {
        Icon.Add(new PlayerAvatarUI(FaceSide) { Y = FaceY });
        Add(
            new Button
            {
                Name = "Notice.Pass",
                Anchor = Anchor.Fill,
                WhenClicked = UIVintoPassPopup.OfferTicket,
            }
        );
    }

    static VintoPassController Pass => VintoPassController.Instance;

    protected override void OnCreate()
    {
        var pass = Pass;
        pass.Changed += Refresh;
        WhenDestroyed(() => pass.Changed -= Refresh);
        Refresh();
    }

    void Refresh() => Active = ShopFeature.SellsForMoney && Pass is { IsOpen: true, IsNew: false, IsPayedThisMonth: false };
}
