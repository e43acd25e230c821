namespace Hopreel.Game.Startup;

/// <summary>The first thing that a newcomer reads. It goes only when it is accepted, and never comes again.</summary>
public sealed class UIAcceptTermsPopup : UIBaseWindow
{
    const string AcceptedKey = "agreePrivacyPolicy";

    public static bool AreAccepted => Preferences.GetInt(AcceptedKey) == 1;

    protected internal override bool IsCover => true;

    public static void Accept() => Preferences.SetInt(AcceptedKey, 1);

    /// <summary>Buttons that show the terms and the privacy promise in the browser.</summary>
    public static Row TermsAndPrivacy() => new(36) { Children = [LinkTo("AcceptTerms.Terms"), LinkTo("AcceptTerms.Privacy")] };

    public override void TryCloseWindowByEscapeButton() { }

    protected internal override void Layout()
    {
        var panel = new PopupPanel("AcceptTerms.Title")
        {
            Children =
            [
                PopupPanel.Paragraph("AcceptTerms.Text"),
                TermsAndPrivacy(),
                new KitButton(ButtonColour.Green, "AcceptTerms.Accept", 460) { WhenClicked = OnAcceptClick },
            ],
        };
        panel.CloseButton.Active = false;
        Show(panel);
    }

    // The address stands beside the word, under a key of its own.
    static KitButton LinkTo(string textKey) => new(ButtonColour.Blue, textKey, 352)
    {
        WhenClicked = () => Links.Open(Language.Get($"{textKey}Link")),
    };

    void OnAcceptClick()
    {
        Accept();
        CloseWindow();
    }
}
