using System.Text.Json.Serialization;

namespace Hopreel.Game.Net;

/// <summary>The game server's copy of the save.</summary>
public sealed class SaveData : IJsonOnDeserialized
{
    /// <summary>Null if there is no copy, and in the answer to an upload.</summary>
    public SaveUserData? state;

    /// <summary>Identifies this copy. The next upload must name it, to show that it is based on this copy.</summary>
    public string date = "";

    /// <summary>The server's time, as Unix time in milliseconds.</summary>
    public long ts;

    /// <summary>Whether the server allows this player the tools for developers in this run.</summary>
    public bool debug;

    /// <summary>Whether the server allows this player the tools for testers in this run.</summary>
    public bool qa;

    /// <summary>The number in <see cref="date"/>. 0 if there is no copy.</summary>
    public long Date => long.TryParse(date, out long known) ? known : 0;

    void IJsonOnDeserialized.OnDeserialized()
    {
        if (state == null)
            return;
        // The uploaded save does not contain this date, because the server assigned it after receiving the save.
        state.progressData.LastSaveDate = Date;
    }
}

/// <summary>The request body that uploads the current save.</summary>
public sealed class SaveRequest
{
    public SaveUserData state = StorageController.Instance.data;

    /// <summary>The store's ids of all purchases whose goods are in the save.</summary>
    public List<string> payments = StorageController.Part<IAPData>().transactions;

    public string lang = Language.CurrentLanguage().ToString().ToLowerInvariant();
    public long previous = Math.Max(StorageController.Progress.LastSaveDate, 0);
}
