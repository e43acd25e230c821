namespace Hopreel.Common.Ui.Map.Notices;

/// <summary>Shows a tip on the notice board, a different one each day.</summary>
sealed class TipNotice() : Notice(Tip.OfTheDay.Icon, Tip.OfTheDay.TextKey)
{
    protected override void OnUpdate()
    {
        var tip = Tip.OfTheDay;
        if (Words.Key == tip.TextKey)
            return;
        Icon.Picture = App.Art.Get(tip.Icon);
        Words.Key = tip.TextKey;
    }
}
