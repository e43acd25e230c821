using Hopreel.Common.Core.Content;
using Hopreel.Common.Core.Settings;
using Hopreel.Common.Gifts;
using Hopreel.Game.Daily.Wheel;

namespace Hopreel.Bench.Economy;

/// <summary>The bonus wheel, where the simulated player buys carrots. Each turn of a day costs twice as much as the one before, up to a limit.</summary>
sealed class Wheel : Pastime
{
    static readonly WheelSettings wheel = ResourceManager.GetSettings<WheelSettings>();

    int turnsToday;

    public override int? CarrotPrice => wheel.PriceAfter(turnsToday);

    public override int OpensAbove(GameSettings settings) => settings.TurnplateOpenLevel;

    public override void BeginDay(Visitor visitor, int day) => turnsToday = 0;

    public override void GetCarrots(Visitor visitor)
    {
        turnsToday++;
        visitor.Take(new GiftPack { gifts = wheel.rewards, draws = 1 });
    }
}
