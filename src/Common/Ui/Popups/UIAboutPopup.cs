namespace Hopreel.Common.Ui.Popups;

/// <summary>Shows the game's version, its terms and privacy policy, its pages at other services, and a button to have all data deleted.</summary>
public sealed class UIAboutPopup : UIBaseWindow
{
    /// <summary>
    /// The services where the game has pages. Query is the name by which the links page knows a service. "instgram" is meant to be spelled like that.
    /// </summary>
    static readonly (string Name, string Query)[] services =
    [
        ("Facebook", "facebook"),
        ("YouTube", "youtube"),
        ("Instagram", "instgram"),
        ("Twitter", "twitter"),
    ];

    readonly Caption textVersion = new("", Styles.Small);
    readonly Column ourPages = new(28);

    public override void OpenWindow()
    {
        base.OpenWindow();
        ourPages.Active = Links.HasOurPages;
        var settings = ResourceManager.GetGeneralSettings();
        textVersion.SetText(() => Language.Get("AboutPopup.Version", AppUtils.GetAppVersion(), settings.androidVersionCode, settings.MajorBundleVersionInt));
    }

    protected internal override void Layout()
    {
        ourPages.Add(
            new Caption("AboutPopup.Follow"),
            new Grid(columns: 2, gap: 16) { Children = [.. services.Select(service => LinkTo(service.Name, service.Query))] }
        );
        Show(
            new PopupPanel("AboutPopup.Title")
            {
                Gap = 28,
                Children =
                [
                    PopupPanel.Paragraph("AboutPopup.Text"),
                    Links.CreateTermsAndPrivacyButtons(),
                    ourPages,
                    new KitSmallButton(ButtonColour.Red, "AboutPopup.RemoveData", 380)
                    {
                        WhenClicked = () => UIMainController.Instance.LoadWindow("DataRemovePopup")?.OpenWindow(),
                    },
                    textVersion,
                ],
            }
        );
    }

    static KitSmallButton LinkTo(string name, string query)
    {
        var button = new KitSmallButton(ButtonColour.Orange, "", 362) { Name = name, WhenClicked = () => Links.OpenOurPage(query) };
        button.Word.Text = name;
        return button;
    }
}
