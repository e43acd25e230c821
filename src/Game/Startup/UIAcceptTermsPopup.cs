namespace Hopreel.Game.Startup;

/// <summary>Asks newcomers to accept the terms. The window closes only when they do, and opens at every start until then.</summary>
public sealed class UIAcceptTermsPopup : UIBaseWindow
{
    /// <summary>Position of the panel's lower edge: just above the text of the loading bar, however long the panel's own texts are.</summary>
    const float LowerEdgeY = -600;

    protected internal override bool IsCover => true;

    public override void TryCloseWindowByEscapeButton() { }

    protected internal override void Layout()
    {
        var panel = new PopupPanel("AcceptTerms.Title")
        {
            Pivot = new(.5f, 0),
            Y = LowerEdgeY,
            Children =
            [
                PopupPanel.Paragraph("AcceptTerms.Text"),
                new Caption("AcceptTerms.Events", Styles.Small) { Width = PopupPanel.ContentWidth, Wrap = true },
                Links.CreateTermsAndPrivacyButtons(),
                new KitButton(ButtonColour.Green, "AcceptTerms.Accept", 460) { WhenClicked = OnAcceptClick },
            ],
        };
        panel.CloseButton.Active = false;
        Show(panel);
    }

    void OnAcceptClick()
    {
        Terms.Accept();
        AnalyticsController.Track(new FunnelEvent("OnAcceptClick"));
        CloseWindow();
    }
}
