using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map;

namespace Hopreel.Game.Shop.Bank;

/// <summary>
/// Shows the ornaments that the player has bought, each in its place at the fair (the map). A new ornament falls into its place while the player is
/// watching.
/// </summary>
sealed class FairOrnaments() : SceneObject("Ornaments")
{
    const float FallHeight = 420,
        FallSeconds = .7f;

    readonly List<ShopItem> all = ResourceManager.GetSettings<ShopSettings>().ornaments;

    static IReadOnlyList<string> Owned => DailyDealsController.Instance.Ornaments;

    protected override void OnStart() => Run(ShowOrnaments());

    IEnumerator<Wait> ShowOrnaments()
    {
        yield return Wait.For(App.Art.Preload(all.Where(item => Owned.Contains(item.name)).Select(item => item.ornament!.name)));
        int shown = 0;
        while (shown < Owned.Count)
            AddOrnament(Owned[shown++]);
        while (true)
        {
            yield return Wait.Until(() => shown < Owned.Count && UIGameWindow.IsMapVisible);
            if (AddOrnament(Owned[shown++]) is { } piece)
                yield return Wait.For(Run(ComeDown(piece)));
        }
    }

    SceneObject? AddOrnament(string name) => all.Find(item => item.name == name)?.ornament!.PutOn(GetInParents<Fairground>()!);

    static IEnumerator<Wait> ComeDown(SceneObject piece)
    {
        float place = piece.Y;
        piece.Y += FallHeight;
        piece.MoveYTo(place, FallSeconds).Ease(Ease.OutBounce);
        yield return Wait.Seconds(FallSeconds / 2);
        AudioManager.PlayUISound("appear_plants");
        piece.Add(Sparkle.StarBurst());
    }
}
