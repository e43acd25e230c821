using System.Text.Json.Serialization;

namespace Hopreel.Game.Net;

/// <summary>The game server's copy of the save.</summary>
public sealed class SaveData : IJsonOnDeserialized
{
    /// <summary>Null when there is none, and when the server answers an upload.</summary>
    public SaveUserData? state;

    /// <summary>What the next upload must name, to show that it follows this one.</summary>
    public string date = "";

    /// <summary>The server's time, in milliseconds.</summary>
    public long ts;

    /// <summary>What the server allows this player for the run.</summary>
    public bool debug, qa;

    /// <summary>0 when there is no copy.</summary>
    public long Date => long.TryParse(date, out long known) ? known : 0;

    void IJsonOnDeserialized.OnDeserialized()
    {
        if (state == null) return;
        state.ReadEarlierBuild(Date);
        // When it was sent, nobody knew.
        state.progressData.LastSaveDate = Date;
    }
}

/// <summary>The save as it is now, for the server.</summary>
public sealed class SaveRequest
{
    public SaveUserData state = StorageController.Instance!.data;

    /// <summary>The names of all purchases whose goods it has.</summary>
    public List<string> payments = StorageController.Part<IAPData>().transactions;

    public string lang = Language.CurrentLanguage().ToString().ToLowerInvariant();
    public long previous = Math.Max(StorageController.Progress.LastSaveDate, 0);
}
