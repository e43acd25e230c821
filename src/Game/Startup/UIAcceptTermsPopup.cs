namespace Hopreel.Game.Startup;

/// <summary>The first thing that a newcomer reads. It goes only when it is accepted, and never comes again.</summary>
public sealed class UIAcceptTermsPopup : UIBaseWindow
{
    const string AcceptedKey = "agreePrivacyPolicy";

    const float BelowLogo = -150;

    public static bool AreAccepted => Preferences.GetInt(AcceptedKey) == 1;

    protected internal override bool IsCover => true;

    public static void Accept() => Preferences.SetInt(AcceptedKey, 1);

    public override void TryCloseWindowByEscapeButton() { }

    protected internal override void Layout()
    {
        var panel = new PopupPanel("AcceptTerms.Title")
        {
            Y = BelowLogo,
            Children =
            [
                PopupPanel.Paragraph("AcceptTerms.Text"),
                new Caption("AcceptTerms.Events", Styles.Small) { Width = PopupPanel.ContentWidth, Wrap = true },
                Links.TermsAndPrivacy(),
                new KitButton(ButtonColour.Green, "AcceptTerms.Accept", 460) { WhenClicked = OnAcceptClick },
            ],
        };
        panel.CloseButton.Active = false;
        Show(panel);
    }

    void OnAcceptClick()
    {
        Accept();
        AnalyticsController.Track(new FunnelEvent("OnAcceptClick"));
        CloseWindow();
    }
}
