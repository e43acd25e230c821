using System.Text.Json;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// Fields in a record of the save that this build does not know. They are written back as they were read. Since a save may come from an untrusted source,
/// their total size is limited, and fields that could not be written back are left out.
/// </summary>
public sealed class UnknownFields : Dictionary<string, JsonElement>, IDictionary<string, JsonElement>
{
    /// <summary>In bytes, for the whole save. Enough for many features, but far below the game server's limit, and quick to write.</summary>
    const int MaxTotalBytes = 1 << 17;

    static readonly PerRun<int> totalBytes = new(() => 0);

    // The JSON reader adds each field through this indexer.
    JsonElement IDictionary<string, JsonElement>.this[string name]
    {
        get => this[name];
        set
        {
            try
            {
                int size = name.Length + FieldJson.WriteBytes(value).Length;
                if (totalBytes.Value + size > MaxTotalBytes)
                    throw new JsonException("the save has too many unknown fields");
                totalBytes.Value += size;
                this[name] = value;
            }
            catch (JsonException e)
            {
                App.Log.Warn($"unknown field left out of the save: {name[..Math.Min(name.Length, 50)]}, {e.Message}");
            }
        }
    }

    /// <summary>Resets the total size. Call it before each save that is read.</summary>
    internal static void ResetTotal() => totalBytes.Value = 0;
}
