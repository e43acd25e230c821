/*
 * Keeps numbers and strings in one dictionary in memory and stores it as a JSON file with a
 * checksum. The static methods work on the current Store, whose constructor reads the file;
 * lookups after that use only the dictionary. A setter changes the dictionary first and then asks
 * the DataFile to save, which gets its content by serialising the whole dictionary.
 */
using System.Text;
using System.Text.Json;

namespace Hopreel.Engine.Storage;

/// <summary>Stores small values by key. They remain after a restart. Changes are written at the start of the next frame.</summary>
public static class Preferences
{
    static readonly PerRun<Store> store = new(() => new Store());

    /// <summary>
    /// The cast drops the fraction, so 2.7 stored by SetFloat is read as 2. A key that holds a
    /// string gives the default.
    /// </summary>
    public static int GetInt(string key, int defaultValue = 0) => store.Value.Get(key) is double number ? (int)number : defaultValue;

    public static float GetFloat(string key, float defaultValue = 0) => store.Value.Get(key) is double number ? (float)number : defaultValue;

    public static string GetString(string key, string defaultValue = "") => store.Value.Get(key) as string ?? defaultValue;

    /// <summary>
    /// The value must be boxed as a double, because the getters test for that type and would not
    /// match a boxed int.
    /// </summary>
    public static void SetInt(string key, int value) => store.Value.Set(key, (double)value);

    public static void SetFloat(string key, float value) => store.Value.Set(key, (double)value);

    public static void SetString(string key, string value) => store.Value.Set(key, value);

    public static bool HasKey(string key) => store.Value.Get(key) != null;

    /// <summary>Returns an action that sets the present values of these keys again, for another run.</summary>
    public static Action Copy(string[] keys)
    {
        (string Key, object? Value)[] copies = [.. keys.Select(key => (key, store.Value.Get(key)))];
        // Keys that had no value when copied are skipped, so a value they have by then stays.
        return () =>
        {
            foreach (var (key, value) in copies)
                if (value != null)
                    store.Value.Set(key, value);
        };
    }

    public static void DeleteAll() => store.Value.DeleteAll();

    sealed class Store
    {
        readonly DataFile file;

        // Each value is a double or a string.
        readonly Dictionary<string, object> values;

        public Store()
        {
            file = new DataFile("preferences.json", () => Checksum.Add(FieldJson.WriteBytes(values)));
            values = file.Read(Parse).Value ?? [];
        }

        public object? Get(string key) => values.GetValueOrDefault(key);

        public void Set(string key, object value)
        {
            // Equals compares type and value: the number 1 replaces the string "1", but setting 1
            // twice saves only once.
            if (value.Equals(Get(key)))
                return;
            values[key] = value;
            file.Save();
        }

        public void DeleteAll()
        {
            values.Clear();
            file.Delete();
        }

        static Dictionary<string, object> Parse(byte[] content, Action<string> leaveOut)
        {
            var values = new Dictionary<string, object>();
            string json = Checksum.Remove(Encoding.UTF8.GetString(content));
            foreach (var (key, value) in FieldJson.Read<Dictionary<string, JsonElement>>(json))
            {
                if (value.ValueKind == JsonValueKind.Number)
                    values[key] = value.GetDouble();
                else if (value.ValueKind == JsonValueKind.String)
                    values[key] = value.GetString()!;
                else
                    leaveOut($"{key}: {value}");
            }
            return values;
        }
    }
}
