namespace Hopreel.Common.Ui.Audio;

/// <summary>Interface sounds that many windows share. Custom and None play nothing.</summary>
public enum AudioClipType
{
    Custom = 0,
    DefaultButton = 1,
    DefaultClick = 2,
    DefaultCloseButton = 3,
    DefaultWindowOpen = 4,
    DefaultWindowClose = 5,
    None = 6,
    TicketAdd = 7,
    CoinsAdd = 8,
    Turnplate = 9,
    Reward = 10,
    TreasureChest = 11,
    Shop = 12,
    mapStarFallen1 = 13,
    mapStarFallen2 = 14,
    mapStarFallen3 = 15,
    Jackpot = 16,
}
