namespace Hopreel.Game.Ui.Map;

/// <summary>Each day another tip on the notice board.</summary>
sealed class TipNotice() : Notice(Tip.OfTheDay.Icon, Tip.OfTheDay.TextKey)
{
    Tip told = Tip.OfTheDay;

    protected override void OnUpdate()
    {
        if (Tip.OfTheDay == told) return;
        told = Tip.OfTheDay;
        Icon.Picture = App.Art.Get(told.Icon);
        Words.Key = told.TextKey;
    }
}
