namespace Hopreel.Common.Ui.Hud;

/// <summary>The tabs at the bottom of the map, from left to right. Episode is the season pass.</summary>
public enum BottomMenu
{
    Episode = 0,
    Clan = 1,
    Map = 2,
    Leaderboard = 3,
    Settings = 4,
}
