using Hopreel.Common.Core.Settings;
using Hopreel.Game.Seasonal.Tournaments;

namespace Hopreel.Bench.Economy;

/// <summary>The star tournament, from Monday to Thursday. Its rivals are as strong as the player, who ends at a random place among the first twelve.</summary>
sealed class StarCup : Pastime
{
    const int DaysAWeek = 7,
        Friday = 5,
        Places = 12;

    bool takesPart;

    public override int OpensAbove(GameSettings settings) => settings.StarTourAttendLevelLeast;

    public override void BeginDay(Visitor visitor, int day)
    {
        if (day % DaysAWeek == Friday)
        {
            if (takesPart && TournamentPrizes.GetPrize(TournamentPrizes.Current.players, App.Random.Range(0, Places)) is { } prize)
                visitor.Take(prize);
            takesPart = false;
        }
        else if (!takesPart && day % DaysAWeek is > 0 and < Friday)
        {
            takesPart = true;
            visitor.Take(TournamentsController.WelcomeGift);
        }
    }
}
