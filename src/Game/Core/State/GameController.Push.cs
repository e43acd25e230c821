namespace Hopreel.Game.Core.State;

/// <summary>The player's choice about reminders.</summary>
public sealed partial class GameController
{
    const string PushDisableKey = "PushDisable";

    /// <summary>Whether the player has chosen at all.</summary>
    public static bool HasPush => Preferences.HasKey(PushDisableKey);

    /// <summary>Before he was asked, he wants none.</summary>
    public static bool PushEnabled
    {
        get => Preferences.GetInt(PushDisableKey, missing: 1) != 1;
        set => Preferences.SetInt(PushDisableKey, value ? 0 : 1);
    }
}
