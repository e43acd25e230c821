/*
 * Starts a game and fills the window of its map with sample content. Creation begins a sample day,
 * and a timer then calls the given travel action, loads the map scene and, after a second delay,
 * runs Fill. Fill changes the player's state through the game's shared instances, then puts a
 * quest sign, the icons and a bubble on top.
 */
using Hopreel.Common.Core.Content;
using Hopreel.Common.Core.Foundation;
using Hopreel.Common.Core.Save;
using Hopreel.Common.Core.State;
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Rewards;
using Hopreel.Game;
using Hopreel.Game.Shop.Bank;
using Hopreel.Game.Social.Mail;

namespace Hopreel.Picture;

/// <summary>The map with all places for icons and signs in use: a quest, sales, countdowns, badges, letters and a bubble.</summary>
sealed class BusyMap(Action travel) : SceneObject
{
    protected override void OnCreate()
    {
        HopreelGame.StartOnMap();
        Samples.BeginBusyDay();
        App.After(.5f, () =>
        {
            travel();
            App.Scenes.Load(SceneNames.Map);
            // Fill uses UIGameWindow.Instance without a null check, so the window must exist when
            // this delay ends.
            App.After(.1f, Fill);
        });
    }

    /// <summary>Shows more icons than the map has places for.</summary>
    public static void ShowIcons()
    {
        Show("icons/mail", "Mail", presentCount: 2);
        Show("icons/treasure-map", "Hunt", secondsLeft: 200000);
        Show("icons/tournament", "Cup");
        Show("icons/clan-tournament", "Clans", presentCount: 1);
        // 5025 seconds are 1 hour, 23 minutes and 45 seconds. Show returns the icon, so that the
        // burst can be added to its corner.
        Show("icons/offer", "Offer", secondsLeft: 5025)
            .Add(
                new Burst("-50%")
                {
                    Anchor = Anchor.TopRight,
                    X = -8,
                    Y = -18,
                }
            );
        Show("icons/download", "61%");
        Show("icons/friends", "Friends", presentCount: 1);
    }

    static void Fill()
    {
        var hud = UIGameWindow.Instance!;
        StorageController.Progress.Spin = 84;
        var game = GameController.Instance;
        game.RemoveOneHeart();
        MailManager.Instance.AddMail("Welcome");
        RequestsManager.Instance.AddRequest(RequestsManager.LifePack);
        game.DoubleChip.AddTime(3000);
        game.DoubleBonus.AddTime(3000);
        game.TimedRainbow.AddTime(480);
        StorageController.Part<DailyDealsData>().ornaments = ResourceManager.GetSettings<ShopSettings>().ornaments.ConvertAll(item => item.name);
        hud.CurrencyController.GetCurrencyItem(SoftCurrencyType.Keys);

        // The sign must be complete before the bubble is shown, because the bubble is given its
        // reward as the first argument.
        var quest = new GoalSign("icons/coins", () => 93000);
        quest.Bar.SetData(15, 9);
        quest.Reward.Add(new PackIcon(new() { box = "tent_0" }, 150));
        hud.Signs.AddSign(quest);
        hud.Signs.ShowNow(quest);
        UIAnimationAssistant.main.DailyQuestCollectedChipFlyRoutine(quest.Icon, 10, isDoubled: false);

        ShowIcons();
        hud.ShowBubble(
            quest.Reward,
            new Row(20)
            {
                Children = [new KitIcon("icons/coins", 84), new Label("200", Styles.Body), new KitIcon("icons/carrot", 84), new Label("12", Styles.Body)],
            }
        );
    }

    /// <summary>
    /// The functions return the captured arguments, so the count and the seconds left stay the same
    /// however long the map is shown. OpenWindow does nothing. Needs an existing UIGameWindow.
    /// </summary>
    static MapIcon Show(string icon, string word, int presentCount = 0, int? secondsLeft = null)
    {
        var shown = new MapIcon(icon, "")
        {
            PrefersLeft = true,
            OpenWindow = () => { },
            PresentCount = () => presentCount,
            SecondsLeft = () => secondsLeft,
        };
        shown.Tag.Words.Text = word;
        UIGameWindow.Instance!.Icons.AddTemporary(shown);
        return shown;
    }
}
