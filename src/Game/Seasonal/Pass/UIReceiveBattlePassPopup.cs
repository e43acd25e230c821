using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>Opens when the player has got the golden ticket. Shows one after another what the ticket brings, then opens the pass.</summary>
public sealed class UIReceiveBattlePassPopup : UIPopupWindow
{
    const float TitleY = 600,
        TicketY = 270,
        TicketSide = 470,
        RowsY = -190,
        ButtonY = -640,
        RowHeight = 150,
        PictureSide = 104,
        WordsWidth = 560;

    /// <summary>Seconds until the first part of the window appears.</summary>
    const float FirstPartDelay = .5f;

    /// <summary>Seconds that each part takes to appear.</summary>
    const float PopSeconds = .35f;

    /// <summary>Seconds from the appearance of one part to the next.</summary>
    const float PartInterval = .3f;

    readonly SkeletalTitle title = new() { Y = TitleY };
    readonly GoldenTicket ticket = new(TicketSide) { Y = TicketY };
    readonly Column news = new(16) { Y = RowsY };
    readonly KitButton go = new(ButtonColour.Orange, "event.Pass.go", 460) { Y = ButtonY };

    public override void OpenWindow()
    {
        title.SetData(Language.Get("Pass.Golden"), "win");
        base.OpenWindow();
        title.RunTitleSkeletal();
        SceneObject[] parts = [ticket, .. news.Children, go];
        for (int i = 0; i < parts.Length; i++)
            parts[i].ScaleFrom(0, PopSeconds).Ease(Ease.OutBack).Delay(FirstPartDelay + i * PartInterval);
    }

    public override void TryCloseWindowByEscapeButton()
    {
        if (IsWindowCompletelyOpen())
            GoToPass();
    }

    protected internal override void Layout()
    {
        go.Clicked += GoToPass;
        news.Add(
            CreateRow("icons/gift", () => Language.Get("event.Pass.receive_1")),
            CreateRow("icons/heart", () => Language.Get("event.Pass.receive_2", ResourceManager.GetGameSettings().MaxHeartPayed)),
            CreateRow("icons/coin-pile-4", () => Language.Get("event.Pass.receive_3"))
        );
        Add(new WindowBackdrop(), new SceneObject { Y = TicketY, Children = [Sparkle.Rays(1300)] }, title, ticket, news, go);
        WindowAnimation = new UIFadeWindowAnimation(this, openSeconds: .2f, closeSeconds: .2f);
    }

    void GoToPass()
    {
        CloseWindow();
        UIGameWindow.Instance!.OpenTab(BottomMenu.Episode);
        // Shows the news of the pass here, because opening the tab does not show them if the pass was already open.
        UIMainController.Window<UIVintoPassPopup>().ShowNews();
    }

    static KitRow CreateRow(string icon, Func<string> words) =>
        new(PopupPanel.ContentWidth, RowHeight)
        {
            Children =
            [
                new KitIcon(icon, PictureSide),
                new Caption(words)
                {
                    Width = WordsWidth,
                    Wrap = true,
                    Align = Anchor.Left,
                },
            ],
        };
}
