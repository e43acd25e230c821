using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Shop.Bank;

/// <summary>Shows the ornaments that the player has bought in their places at the fair. A new one comes down while the player is watching.</summary>
sealed class FairOrnaments() : SceneObject("Ornaments")
{
    const float Above = 420, Falling = .7f;

    readonly List<ShopItem> all = ResourceManager.GetSettings<ShopSettings>().ornaments;

    static IReadOnlyList<string> Owned => DailyDealsController.Instance!.Ornaments;

    protected override void OnStart() => Run(PutUp());

    IEnumerator<Wait> PutUp()
    {
        yield return Wait.For(App.Art.Preload(all.Where(item => Owned.Contains(item.name)).Select(item => item.ornament!.name)));
        int put = 0;
        while (put < Owned.Count) Put(Owned[put++]);
        while (true)
        {
            yield return Wait.Until(() => put < Owned.Count && UIGameWindow.IsWatched);
            if (Put(Owned[put++]) is { } piece) yield return Wait.For(Run(ComeDown(piece)));
        }
    }

    SceneObject? Put(string name) => all.Find(item => item.name == name)?.ornament!.PutOn(GetAbove<Fairground>()!);

    static IEnumerator<Wait> ComeDown(SceneObject piece)
    {
        float place = piece.Y;
        piece.Y += Above;
        piece.MoveYTo(place, Falling).Ease(Ease.OutBounce);
        yield return Wait.Seconds(Falling / 2);
        AudioManager.PlayUISound("appear_plants");
        piece.Add(Sparkle.StarBurst());
    }
}
