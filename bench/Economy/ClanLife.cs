using Hopreel.Game.Core.Settings;
using Hopreel.Game.Gifts;

namespace Hopreel.Bench.Economy;

/// <summary>Members of the clan send lives, thank for help, and leave a gift once a week.</summary>
sealed class ClanLife : Pastime
{
    const int LivesADay = 7, HelpsADay = 4;

    public override int OpensAbove(GameSettings settings) => settings.ClanOpenMatch3Level;

    public override void BeginDay(Visitor visitor, int day)
    {
        for (int i = 0; i < LivesADay; i++) visitor.Take(GiftPack.Of("FacebookGifts"));
        for (int i = 0; i < HelpsADay; i++) visitor.Take(GiftPack.Of("ClanHelp"));
        if (day % 7 == 1) visitor.Take(GiftPack.Of("ClanGift"));
    }
}
