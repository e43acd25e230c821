namespace Hopreel.Common.Core.State;

/// <summary>The player's settings that apply to this computer only.</summary>
public sealed partial class GameController
{
    const string PushDisableKey = "PushDisable",
        StopsReelsKey = "StopsReels";

    /// <summary>Whether the player has decided about reminders (system notifications).</summary>
    public static bool HasPush => Preferences.HasKey(PushDisableKey);

    /// <summary>Whether the player wants reminders. False until they have decided.</summary>
    public static bool PushEnabled
    {
        get => Preferences.GetInt(PushDisableKey, defaultValue: 1) != 1;
        set => Preferences.SetInt(PushDisableKey, value ? 0 : 1);
    }

    /// <summary>Whether the reels spin until the player stops them.</summary>
    public static bool PlayerStopsReels
    {
        get => Preferences.GetInt(StopsReelsKey) == 1;
        set => Preferences.SetInt(StopsReelsKey, value ? 1 : 0);
    }
}
