/*
 * Asks the player to accept the terms and keeps the answer in Preferences, apart from the player's
 * save. Layout switches off the panel's close button and the Escape handler is empty, which leaves
 * the accept button as the way out. Its click stores the acceptance that AreAccepted reads, then
 * closes the window.
 */
namespace Hopreel.Game.Core.Startup;

/// <summary>The first thing that a newcomer reads. It goes only when it is accepted, and never comes again.</summary>
public sealed class UIAcceptTermsPopup : UIBaseWindow
{
    const string AcceptedKey = "agreePrivacyPolicy";

    public static bool AreAccepted => Preferences.GetInt(AcceptedKey) == 1;

    protected internal override bool IsCover => true;

    /// <summary>
    /// Written at once, so that a crash soon afterwards does not lose the answer.
    /// </summary>
    public static void Accept() => Preferences.SetInt(AcceptedKey, 1, saveNow: true);

    /// <summary>Buttons that show the terms and the privacy promise in the browser.</summary>
    public static Row Links()
    {
        var terms = new KitButton(ButtonColour.Blue, "AcceptTerms.Terms", 352);
        var privacy = new KitButton(ButtonColour.Blue, "AcceptTerms.Privacy", 352);
        // The address is looked up on the click, so it follows the language in use then.
        terms.Clicked += () => AppUtils.OpenLinkInNewTab(Language.Get("AcceptTerms.TermsLink"));
        privacy.Clicked += () => AppUtils.OpenLinkInNewTab(Language.Get("AcceptTerms.PrivacyLink"));
        return new(36) { Children = [terms, privacy] };
    }

    public override void TryCloseWindowByEscapeButton() { }

    protected internal override void Layout()
    {
        KitButton accept;
        var panel = new PopupPanel("AcceptTerms.Title")
        {
            Children =
            [
                PopupPanel.Paragraph("AcceptTerms.Text"),
                Links(),
                accept = new KitButton(ButtonColour.Green, "AcceptTerms.Accept", 460),
            ],
        };
        panel.CloseButton.Active = false;
        Show(panel);
        accept.Clicked += OnAcceptClick;
    }

    void OnAcceptClick()
    {
        Accept();
        CloseWindow();
    }
}
