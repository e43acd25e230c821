using Hopreel.Common.Core.Settings;
using Hopreel.Common.Gifts;

namespace Hopreel.Bench.Economy;

/// <summary>
/// Gifts for playing with others: lives from friends and clan members, each with a carrot; a reward for helping clan members; and now and then a clan gift.
/// The golden ticket brings more lives.
/// </summary>
sealed class ClanLife : Pastime
{
    const int LivesADay = 5,
        LivesForTicket = 2,
        HelpsADay = 3;

    int goldenCarrots;

    public override int CarrotsForMoney => goldenCarrots;

    public override int OpensAbove(GameSettings settings) => settings.ClanOpenMatch3Level;

    public override void BeginDay(Visitor visitor, int day)
    {
        for (int i = 0; i < LivesADay; i++)
            visitor.Take(GiftPack.Of("FacebookGifts"));
        int before = visitor.Carrots;
        for (int i = 0; visitor.HasTicket && i < LivesForTicket; i++)
            visitor.Take(GiftPack.Of("FacebookGifts"));
        goldenCarrots += visitor.Carrots - before;
        for (int i = 0; i < HelpsADay; i++)
            visitor.Take(GiftPack.Of("ClanHelp"));
        if (day % 10 == 1)
            visitor.Take(GiftPack.Of("ClanGift"));
    }
}
