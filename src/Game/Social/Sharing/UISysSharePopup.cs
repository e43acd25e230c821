using Hopreel.Phone;

namespace Hopreel.Game.Social.Sharing;

/// <summary>
/// Shows a photograph of a great moment. The player can save it in their pictures folder. This also copies a text to the clipboard, so that they can send both
/// to anybody.
/// </summary>
public sealed class UISysSharePopup : UIPopupWindow
{
    const int PictureWidth = 1080;
    const float CardScale = .92f,
        Tilt = 2.5f,
        SwingSeconds = .9f;

    readonly ShareCard card = new();
    readonly Stamp paw = new("social/paw")
    {
        Anchor = Anchor.BottomRight,
        Position = new(-70, 190),
        Rotation = -16,
        Active = false,
    };
    readonly KitButton share = new(ButtonColour.Orange, "SettingsWindow.Share", 400),
        openFolder = new(ButtonColour.Blue, "share.look", 400);
    readonly SceneObject holder = new("Photograph");
    SysShareType currentShareType;
    int number;

    static string Folder => App.Current.Settings.PicturesFolder;

    /// <param name="number">The number in the texts, such as the coins won or the level reached.</param>
    public static void Open(SysShareType type, int number = 0)
    {
        var popup = UIMainController.Window<UISysSharePopup>();
        popup.SetData(type, number);
        popup.OpenWindow();
    }

    /// <summary>Chooses the photograph for the next opening. The default is an invitation to the fair.</summary>
    public void SetData(SysShareType type, int number) => (currentShareType, this.number) = (type, number);

    public override void OpenWindow()
    {
        card.Show(SharingItem.Of(currentShareType), number);
        (paw.Active, openFolder.Active, share.Active, share.Interactable) = (false, false, true, true);
        base.OpenWindow();
        card.Develop();
        holder.KillTweens();
        holder.Rotation = -3 * Tilt;
        holder.RotateTo(Tilt, SwingSeconds).Ease(Ease.OutElastic);
    }

    public override void CloseWindow()
    {
        SetData(SysShareType.FromSettings, 0);
        base.CloseWindow();
    }

    protected internal override void Layout()
    {
        (holder.Size, holder.Scale) = (card.Size, CardScale);
        // The mask gives the rotated photograph a smooth edge, which would otherwise be jagged.
        var mask = new SceneObject("Mask")
        {
            Size = card.Size - new Vector2(2),
            ClipRadius = 5,
            Children = [card],
        };
        holder.Add(
            new Image("kit/shadow")
            {
                Anchor = Anchor.Bottom,
                Y = -6,
                Width = card.Width + 60,
                Height = 70,
            },
            mask,
            paw
        );
        Show(
            new PopupPanel("share.title")
            {
                Gap = 22,
                Padding = new(80, 96, 80, 76),
                Children =
                [
                    new SceneObject("Room")
                    {
                        Width = PopupPanel.ContentWidth,
                        Height = card.Height * CardScale + 30,
                        Children = [holder],
                    },
                    new Caption("share.how", Styles.Small) { Width = PopupPanel.ContentWidth, Wrap = true },
                    share,
                    openFolder,
                ],
            }
        );
        share.Clicked += Share;
        openFolder.Clicked += () =>
        {
            if (!Device.Current.Open(new Uri(Folder)))
                UIInformationWindowPopup.Tell("share.where", Folder);
        };
    }

    void Share()
    {
        share.Interactable = false;
        card.FinishDeveloping();
        var (type, item) = (currentShareType, SharingItem.Of(currentShareType));
        Links.CopyForFriends(Language.Get(item.text, Language.FormatNumber(number)));
        string file = Path.Combine(Folder, $"Hopreel {App.Clock.WallClock:yyyy-MM-dd HH.mm.ss}.png");
        Run(Photograph.Save(card, PictureWidth, file, TellResult));

        void TellResult(Exception? problem)
        {
            if (problem == null)
            {
                AnalyticsController.Track(new Share("sysShare", $"{type}", $"{GameController.Instance.HighestLevel}"));
                UIInformationWindowPopup.Tell("share.done");
            }
            else
            {
                App.Log.Warn($"a picture could not be saved: {problem.Message}");
                UILostConnectionPopup.Tell(PopupMessage.PictureNotSaved);
            }
            // Shows the result only if the player has not opened another photograph meanwhile.
            if (!share.Interactable)
                ShowSaved(problem == null);
        }
    }

    void ShowSaved(bool isSaved)
    {
        (share.Interactable, share.Active, openFolder.Active) = (true, !isSaved, isSaved);
        if (isSaved)
            paw.ComeDown();
    }
}
