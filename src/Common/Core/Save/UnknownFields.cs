using System.Text.Json;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// The fields of a saved record that this build does not know, such as those of a later build. They are written back as they were read. Because a save may
/// come from an untrusted source, their total size is limited, and fields that could not be written back are left out.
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

    /// <summary>Resets the total size of unknown fields. Call this before a save is read.</summary>
    internal static void ResetTotal() => totalBytes.Value = 0;
}
