using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Startup;

/// <summary>
/// Covers the game until the map is there, and every later change of scene. At the start it asks for the terms once, and
/// waits for a tap on its play button.
/// </summary>
public sealed partial class UISceneLoadingScreen : UIBaseWindow
{
    const float AppearSeconds = .12f, WalkIn = .4f, PopSeconds = .35f, LogoY = -370;

    /// <summary>Seconds until the title's letters come, from one letter to the next, and for reading a hint.</summary>
    const float TitleDelay = .15f, TitleGap = .07f, HintGap = .012f, HintSeconds = 6;

    double openedAt, readyAt;

    /// <summary>Whether the greeting is that of somebody who has signed the guest book.</summary>
    bool hasSigned;

    /// <summary>The player wants in.</summary>
    public bool IsPlayPressed { get; private set; }

    protected internal override bool IsCover => true;

    /// <summary>Whether the play button has popped out.</summary>
    public bool PlayButtonRests => playButton.Active && App.Clock.RealNow > readyAt + PopSeconds;

    /// <summary>Whether the bar has come as far as it was told.</summary>
    public bool ShowsAll => progressBar.Shown >= 1;

    /// <summary>Whether what it hides is drawn all the same. Behind a colour that lets nothing through, the drawing library leaves it out.</summary>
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

    /// <summary>Waiting cannot be called off.</summary>
    public override void TryCloseWindowByEscapeButton() { }

    /// <summary>Its pictures are drawn: out of the dark with them.</summary>
    public void ShowScene()
    {
        scene.Active = true;
        openedAt = App.Clock.RealNow;
        title.Spell(TitleGap).Delay(TitleDelay);
        Run(TellHints());
        if (!Terms.AreAccepted) UIMainController.Open<UIAcceptTermsPopup>();
    }

    public void ShowProgress(float progress, string textKey)
    {
        progressBar.Tell(progress);
        if (statusText.Key != textKey) statusText.Key = textKey;
    }

    /// <summary>All is ready: the player decides when to go in, or the general settings do.</summary>
    public void ShowPlayButton()
    {
        status.Active = false;
        playButton.Active = true;
        readyAt = App.Clock.RealNow;
        // He has been here before: newcomers hear a story instead.
        greeting.Active = true;
        greeting.ScaleFrom(0, PopSeconds).Ease(Ease.OutBack).Delay(PopSeconds).Unscaled();
        if (!ResourceManager.GetGeneralSettings().ShowButtonONLoadingScreen) OnClickPlayButton();
    }

    protected override void OnUpdate()
    {
        float age = (float)(App.Clock.RealNow - openedAt);
        scene.Opacity = Math.Min(age / AppearSeconds, 1);
        // It closes as if one walked in.
        scene.Scale = 1 + (1 - Opacity) * WalkIn;
        logo.Y = LogoY + MathF.Sin(age * 1.5f) * 10;
        // It pops out where the bar was, then breathes.
        float shown = (float)(App.Clock.RealNow - readyAt);
        playButton.Scale = shown < PopSeconds ? Ease.OutBack.At(shown / PopSeconds) : 1 + MathF.Sin((shown - PopSeconds) * 5) * .025f;
        OfferGuestBook();
    }

    /// <summary>Who has not signed the guest book finds it beside the play button, and who has opens it with his face.</summary>
    void OfferGuestBook()
    {
        if (!greeting.Active) return;
        if (hasSigned != (GameServer.Guest != null))
        {
            greeting.Touchable = bookMark.Active = hasSigned = !hasSigned;
            ShowName();
        }
        bool isOffered = playButton.Active && !hasSigned;
        if (guestBook.Active == isOffered) return;
        guestBook.Active = isOffered;
        guestBook.Scale = 0;
        guestBook.ScaleTo(BookScale, PopSeconds).Ease(Ease.OutBack).Delay(PopSeconds).Unscaled();
    }

    void ShowName()
    {
        string nick = OwnProfile.Instance!.Profile.nick;
        guestName.Show(nick != "" ? nick : GameServer.Guest?.Name ?? "");
        guestName.Active = guestName.Text != "";
    }

    void Prepare()
    {
        scene.Active = playButton.Active = greeting.Active = guestBook.Active = IsPlayPressed = false;
        status.Active = true;
        progressBar.Set(0);
        rabbit.Idle();
    }

    IEnumerator<Wait> TellHints()
    {
        while (true)
        {
            hintText.Key = Tip.Next().TextKey;
            hintText.Spell(HintGap);
            yield return Wait.Seconds(HintSeconds);
            yield return Wait.For(hintText.Spell(HintGap, away: true));
        }
    }

    // On the way in it stays closed.
    void OpenGuestBook()
    {
        if (playButton.Active) UIMainController.Open<UITitleGuestBook>();
    }

    void OnClickPlayButton()
    {
        AnalyticsController.Track(new FunnelEvent("ClickPlayButton"));
        playButton.Active = false;
        IsPlayPressed = true;
    }
}
