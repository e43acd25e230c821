using System.Text.Json;

namespace Hopreel.Common.Core.Save;

/// <summary>
/// What this build does not know of a record of the save: it is written again as it was read. A save may come from anywhere, so there is a
/// limit to it, and nothing stays that could not be written.
/// </summary>
public sealed class UnknownFields : Dictionary<string, JsonElement>, IDictionary<string, JsonElement>
{
    /// <summary>Bytes in the whole save: enough for many features, little beside what the game server accepts, and soon written.</summary>
    const int Most = 1 << 17;

    static readonly PerRun<int> read = new(() => 0);

    // By this the reader adds them, one by one.
    JsonElement IDictionary<string, JsonElement>.this[string name]
    {
        get => this[name];
        set
        {
            try
            {
                int size = name.Length + FieldJson.WriteBytes(value).Length;
                if (read.Value + size > Most) throw new JsonException("the save has too much of it");
                read.Value += size;
                this[name] = value;
            }
            catch (JsonException e) { App.Log.Warn($"left out of the save, which does not know it: {name[..Math.Min(name.Length, 50)]}, {e.Message}"); }
        }
    }

    /// <summary>Another save is about to be read.</summary>
    internal static void CountAnew() => read.Value = 0;
}
