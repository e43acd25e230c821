/*
 * Gives each kind of badge count a fixed number, from 0 to 15 without a gap, in the order listed.
 */
namespace Hopreel.Game.Ui.Hud;

/// <summary>What a badge can count.</summary>
public enum UINotificationNames
{
    MainJournal = 0,
    JournalMenu = 1,
    JournalNode = 2,
    BusinessMenu = 3,
    BusinessNode = 4,
    AreasMenu = 5,
    AreasNode = 6,
    PhotosMenu = 7,
    PhotosNode = 8,
    DailyQuestIcon = 9,
    NPCIcon = 10,
    NPCIconNode = 11,
    WatchAdIcon = 12,
    DailyBonus = 13,
    BonusWheel = 14,
    DailyDeals = 15,
}
