namespace Hopreel.Common.Ui.Hud;

public enum BottomMenu { Episode = 0, Clan = 1, Map = 2, Leaderboard = 3, Settings = 4 }
