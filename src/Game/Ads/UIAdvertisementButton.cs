namespace Hopreel.Game.Ads;

/// <summary>
/// Makes a button offer an act (a short show in place of an ad) for a reward. The button is disabled until an act may be shown, and its text counts
/// down. It is invisible if this player gets no acts in this placement.
/// </summary>
public sealed class UIAdvertisementButton(PlayType placement, Caption? word, Action whenOver) : Component
{
    const float FilmX = -150,
        FilmSide = 100,
        FilmY = 14,
        FilmWidth = 124;

    /// <summary>Whether the player can ask for an act here. Each such offer is counted once.</summary>
    bool isOffering;

    /// <summary>The button is visible only while this returns true.</summary>
    public Func<bool> When { get; init; } = () => true;

    static AdvertisementManager Ads => AdvertisementManager.Instance;

    // During an act, the button that offered it does not change. Otherwise the player would see it disabled, with a countdown, when the curtain opens.
    bool IsFrozen => isOffering && Ads.IsShowing;

    /// <summary>Creates a large button with a film icon.</summary>
    public static KitButton CreateLarge(string textKey, PlayType placement, Action whenOver)
    {
        var button = new KitButton(ButtonColour.Orange, textKey, 520) { Height = 180 };
        button.Add(new KitIcon("icons/ads", FilmSide) { X = FilmX, Y = FilmY });
        button.Word.X = FilmWidth / 2;
        button.Word.Width -= FilmWidth;
        button.AddComponent(new UIAdvertisementButton(placement, button.Word, whenOver));
        return button;
    }

    protected override void OnCreate()
    {
        word?.AddComponent(new Countdown(() => IsFrozen ? null : Ads.CountdownToAct(placement)));
        ((Button)Object).Clicked += () => Ads.Show(placement, whenOver);
    }

    protected override void OnEnable() => isOffering = false;

    protected override void OnUpdate()
    {
        if (IsFrozen)
            return;
        int? left = When() ? Ads.SecondsUntilAct(placement) : null;
        (Object.Interactable, Object.Opacity) = (left == 0, left == null ? 0 : 1);
        if (left != 0)
            isOffering = false;
        // Does not count buttons behind the loading window, where some windows are only rendered in advance.
        else if (!isOffering && !UIMainController.Instance.IsCovered)
        {
            isOffering = true;
            StorageController.Part<AdvertisementData>().Of(placement).offered++;
        }
    }
}
