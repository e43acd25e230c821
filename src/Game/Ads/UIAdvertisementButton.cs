namespace Hopreel.Game.Ads;

/// <summary>Lets a button offer an act for something. Until the next one may be shown, the button is grey and its word counts down.</summary>
public sealed class UIAdvertisementButton(PlayType placement, Caption word, Action whenOver) : Component
{
    static AdvertisementManager Ads => AdvertisementManager.Instance!;

    protected override void OnCreate()
    {
        word.AddComponent(new Countdown(() => Ads.SecondsLeft(placement) is > 0 and var left ? left : null));
        ((Button)Object).Clicked += () => Ads.Show(placement, whenOver);
    }

    protected override void OnUpdate()
    {
        int? left = Ads.SecondsLeft(placement);
        (Object.Interactable, Object.Opacity) = (left == 0, left == null ? 0 : 1);
    }
}
