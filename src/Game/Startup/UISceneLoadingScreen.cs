using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Startup;

/// <summary>
/// The loading window. It covers the game until the map is loaded, and whenever the scene changes later. At the start, it asks newcomers to accept the terms,
/// and shows returning players a play button.
/// </summary>
public sealed partial class UISceneLoadingScreen : UIBaseWindow
{
    const float AppearSeconds = .12f,
        WalkIn = .4f,
        PopSeconds = .35f,
        LogoY = -370;

    /// <summary>Seconds until the title begins to appear.</summary>
    const float TitleDelay = .15f;

    const float SecondsPerTitleLetter = .07f;

    const float SecondsPerHintLetter = .012f;

    /// <summary>Seconds for which each hint is shown.</summary>
    const float HintSeconds = 6;

    double openedAt,
        readyAt;

    /// <summary>Whether the greeting is shown for a player who has signed the guest book.</summary>
    bool hasSigned;

    public bool IsPlayPressed { get; private set; }

    protected internal override bool IsCover => true;

    /// <summary>Whether the play button has finished appearing.</summary>
    public bool IsPlayButtonShown => playButton.Active && App.Clock.RealNow > readyAt + PopSeconds;

    /// <summary>Whether the loading bar is full.</summary>
    public bool IsBarFull => progressBar.Shown >= 1;

    /// <summary>
    /// Whether the game behind this window is rendered although the window covers it. The cover then becomes very slightly transparent, because the
    /// drawing library skips everything behind an opaque colour.
    /// </summary>
    public bool DrawsBehind
    {
        set => cover.Colour = cover.Colour.WithAlpha((byte)(value ? 254 : 255));
    }

    public override void OpenWindow()
    {
        Prepare();
        base.OpenWindow();
    }

    public override void ShowWindowImmediately()
    {
        Prepare();
        base.ShowWindowImmediately();
    }

    /// <summary>Does nothing until the bar is full, because a switch to another save closes all windows, even if the map is still loading.</summary>
    public override void CloseWindow()
    {
        if (IsBarFull)
            base.CloseWindow();
    }

    /// <summary>Loading cannot be cancelled.</summary>
    public override void TryCloseWindowByEscapeButton() { }

    /// <summary>Shows the contents of the window, once its pictures are loaded.</summary>
    public void ShowScene()
    {
        scene.Active = true;
        openedAt = App.Clock.RealNow;
        title.ShowLetters(SecondsPerTitleLetter).Delay(TitleDelay);
        Run(ShowHints());
        if (!Terms.AreAccepted)
            UIMainController.Open<UIAcceptTermsPopup>();
    }

    public void ShowProgress(float progress, string textKey)
    {
        progressBar.SetTarget(progress);
        if (statusText.Key != textKey)
            statusText.Key = textKey;
    }

    /// <summary>Called when the player can enter the game. Shows the play button, or enters the game at once if the general settings say so.</summary>
    public void ShowPlayButton()
    {
        status.Active = false;
        playButton.Active = true;
        readyAt = App.Clock.RealNow;
        // Greets the player, because only returning players get here. Newcomers see the story instead.
        greeting.Active = true;
        greeting.ScaleFrom(0, PopSeconds).Ease(Ease.OutBack).Delay(PopSeconds).Unscaled();
        if (!ResourceManager.GetGeneralSettings().ShowButtonONLoadingScreen)
            OnClickPlayButton();
    }

    protected override void OnUpdate()
    {
        float age = (float)(App.Clock.RealNow - openedAt);
        scene.Opacity = Math.Min(age / AppearSeconds, 1);
        // Enlarges the window while it closes, as if the player walked into it.
        scene.Scale = 1 + (1 - Opacity) * WalkIn;
        logo.Y = LogoY + MathF.Sin(age * 1.5f) * 10;
        // The play button appears where the loading bar was, then grows and shrinks slightly.
        float shown = (float)(App.Clock.RealNow - readyAt);
        playButton.Scale = shown < PopSeconds ? Ease.OutBack.At(shown / PopSeconds) : 1 + MathF.Sin((shown - PopSeconds) * 5) * .025f;
        OfferGuestBook();
    }

    /// <summary>
    /// Shows the icon of the guest book beside the play button until the player has signed the guest book. After that, a tap on the player's picture
    /// opens the guest book.
    /// </summary>
    void OfferGuestBook()
    {
        if (!greeting.Active)
            return;
        if (hasSigned != (GameServer.SignedInUser != null))
        {
            greeting.Touchable = bookMark.Active = hasSigned = !hasSigned;
            ShowName();
        }
        bool isOffered = playButton.Active && !hasSigned;
        if (guestBook.Active == isOffered)
            return;
        guestBook.Active = isOffered;
        guestBook.Scale = 0;
        guestBook.ScaleTo(BookScale, PopSeconds).Ease(Ease.OutBack).Delay(PopSeconds).Unscaled();
    }

    void ShowName()
    {
        string nick = OwnProfile.Instance.Profile.nick;
        guestName.Show(nick != "" ? nick : GameServer.SignedInUser?.Name ?? "");
        guestName.Active = guestName.Text != "";
    }

    void Prepare()
    {
        scene.Active = playButton.Active = greeting.Active = guestBook.Active = IsPlayPressed = false;
        status.Active = true;
        progressBar.Set(0);
        rabbit.StartIdling();
    }

    IEnumerator<Wait> ShowHints()
    {
        while (true)
        {
            hintText.Key = Tip.Next().TextKey;
            hintText.ShowLetters(SecondsPerHintLetter);
            yield return Wait.Seconds(HintSeconds);
            yield return Wait.For(hintText.ShowLetters(SecondsPerHintLetter, hide: true));
        }
    }

    // Does nothing after the player has tapped the play button.
    void OpenGuestBook()
    {
        if (playButton.Active)
            UIMainController.Open<UITitleGuestBook>();
    }

    void OnClickPlayButton()
    {
        AnalyticsController.Track(new FunnelEvent("ClickPlayButton"));
        playButton.Active = false;
        IsPlayPressed = true;
    }
}
