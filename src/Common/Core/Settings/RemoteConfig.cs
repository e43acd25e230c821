using System.Text.Json;

namespace Hopreel.Common.Core.Settings;

/// <summary>
/// Switches and numbers that the game server can change without a new build. src/Server/remote.json explains them. The game requests them once in each
/// run and does not wait for the response: until it arrives, the values of the last response apply.
/// </summary>
public sealed class RemoteConfig
{
    const string Key = "RemoteConfig";

    static readonly PerRun<RemoteConfig> current = new(ReadStored);

    public int RT_IL_LEVELCOMPLETE = 30,
        RT_IL_LEVELCOMPLETE_INTERVAL = 3,
        RT_IL_OutOfMove_INTERVAL,
        RT_IL_LevelQuit_INTERVAL;
    public int RT_BANNER_ON_LVL = 30,
        RT_IAP_ON,
        RT_SPECIALOFFER_ON = 1;
    public int RT_SALES_POP_MAX = 1,
        RT_SALES_INR_SEC = 300,
        RT_SALES_INR_C_WIN = -1,
        RT_SALES_INR_C_LOST = -1;

    public static RemoteConfig Current
    {
        get => current.Value;
        set
        {
            current.Value = value;
            Preferences.SetString(Key, FieldJson.Write(value));
        }
    }

    static RemoteConfig ReadStored()
    {
        try
        {
            return FieldJson.ReadWhatFits<RemoteConfig>(Preferences.GetString(Key, "{}"), _ => { });
        }
        catch (JsonException)
        {
            return new();
        }
    }
}
