namespace Hopreel.Common.Core.State;

/// <summary>What the player has chosen in the settings, for this computer.</summary>
public sealed partial class GameController
{
    const string PushDisableKey = "PushDisable", StopsReelsKey = "StopsReels";

    /// <summary>Whether the player has chosen at all if reminders may come.</summary>
    public static bool HasPush => Preferences.HasKey(PushDisableKey);

    /// <summary>Before he was asked, he wants none.</summary>
    public static bool PushEnabled
    {
        get => Preferences.GetInt(PushDisableKey, missing: 1) != 1;
        set => Preferences.SetInt(PushDisableKey, value ? 0 : 1);
    }

    /// <summary>The reels turn until he stops them.</summary>
    public static bool StopsReels
    {
        get => Preferences.GetInt(StopsReelsKey) == 1;
        set => Preferences.SetInt(StopsReelsKey, value ? 1 : 0);
    }
}
