using Hopreel.Game.Social.Mail;

namespace Hopreel.Tests.Game.Social;

/// <summary>
/// Random test: the player double-taps, closes windows early, and the game is killed at any moment. Each letter and each gift in the inbox
/// must give its coins exactly once.
/// </summary>
public sealed class MailAttackTests : RandomPlayerTest
{
    const int CoinsOfLetter = 500,
        CoinsOfGift = 2000;

    int coins = 1000;

    [Theory, InlineData(1), InlineData(2), InlineData(3)]
    public void Each_letter_and_gift_pays_once_despite_double_taps_closed_windows_and_kills(int seed)
    {
        Begin(seed);
        for (int i = 0; i < 300; i++)
        {
            DoSomething();
            int inInbox = MessagesManager.Instance.Entries.Sum(entry => entry.Letter != null ? CoinsOfLetter : entry.Count * CoinsOfGift),
                has = GameHost.Owned(SoftCurrencyType.Coins);
            Assert.True(has + inInbox == coins, $"{has} and {inInbox} in the inbox, of {coins}\n{story}");
        }
        Restart();
        // The player can still take everything that is left in the inbox.
        host.StepUntil(() =>
        {
            if (!host.IsOpen("InboxPopup") && !host.IsOpen("MailPopup"))
                UIMainController.Open<UIInboxPopup>();
            TakeSomething();
            return MessagesManager.Instance.Entries.Count == 0;
        });
        Assert.Equal(coins, GameHost.Owned(SoftCurrencyType.Coins));
    }

    // Each start changes the time zone, which can begin a new day. So letters must not arrive by date, but only when the test adds one.
    protected override void Start() =>
        StartOnMap(() =>
        {
            foreach (var letter in Mails.All.Values)
                letter.moment = "";
        });

    void DoSomething()
    {
        switch (random.Next(20))
        {
            case 0:
                Receive("letter", CoinsOfLetter, () => MailManager.Instance.AddMail("Welcome"));
                break;
            case 1:
                Receive("gift", CoinsOfGift, () => RequestsManager.Instance.AddRequest("ClanGift"));
                break;
            case 4:
                story.Tell("back key");
                host.Press(Key.Escape);
                break;
            case 5:
                story.Tell("leave");
                host.Minimise().Restore();
                break;
            case 6:
                Kill();
                break;
            case 7:
                Restart();
                break;
            case < 11:
                story.Tell("open");
                UIMainController.Open<UIInboxPopup>();
                break;
            default:
                TakeSomething();
                break;
        }
        host.Step(random.Next(3) == 0 ? random.Next(200) / 100f : random.Next(20) / 100f);
    }

    void Receive(string what, int worth, Action add)
    {
        story.Tell(what);
        add();
        StorageController.Instance.SaveAll();
        coins += worth;
        host.Step();
    }

    void TakeSomething()
    {
        // A tap on the question of the back key could end the game.
        if (host.Window("QuitGamePopup") is { } question && question.IsWindowVisible())
            question.CloseWindow();
        string[] buttons = ["Post.Take", "Inbox.Read", "Inbox.Take", "Inbox.TakeAll"];
        if (buttons.Select(host.Find).OfType<SceneObject>().FirstOrDefault() is not { } button)
            return;
        story.Tell(button.Name);
        var place = Host.Middle(button);
        host.Down(place).Up(place).Down(place).Up(place).Step();
    }
}
