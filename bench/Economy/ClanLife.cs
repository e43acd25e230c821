using Hopreel.Common.Core.Settings;
using Hopreel.Common.Gifts;

namespace Hopreel.Bench.Economy;

/// <summary>Friends and members of the clan send lives; these thank for help, too, and now and then leave a gift.</summary>
sealed class ClanLife : Pastime
{
    const int LivesADay = 5, HelpsADay = 3;

    public override int OpensAbove(GameSettings settings) => settings.ClanOpenMatch3Level;

    public override void BeginDay(Visitor visitor, int day)
    {
        for (int i = 0; i < LivesADay; i++) visitor.Take(GiftPack.Of("FacebookGifts"));
        for (int i = 0; i < HelpsADay; i++) visitor.Take(GiftPack.Of("ClanHelp"));
        if (day % 10 == 1) visitor.Take(GiftPack.Of("ClanGift"));
    }
}
