using System.Text.Json;
using System.Text.Json.Nodes;

namespace Hopreel.Engine.Storage;

/// <summary>
/// Small values by key that outlive the run. They are written by themselves a little after a change and when the
/// player leaves; what must not wait is written at once.
/// </summary>
public static class Preferences
{
    static readonly PerRun<Store> store = new(() => new Store());

    public static int GetInt(string key, int missing = 0) => store.Value.Get(key, missing);
    public static float GetFloat(string key, float missing = 0) => store.Value.Get(key, missing);
    public static string GetString(string key, string missing = "") => store.Value.Get(key, missing);

    public static void SetInt(string key, int value, bool saveNow = false) => store.Value.Set(key, value, saveNow);
    public static void SetFloat(string key, float value, bool saveNow = false) => store.Value.Set(key, value, saveNow);
    public static void SetString(string key, string value, bool saveNow = false) => store.Value.Set(key, value, saveNow);

    public static bool HasKey(string key) => store.Value.Has(key);
    public static void DeleteKey(string key) => store.Value.Delete(key);
    public static void DeleteAll() => store.Value.DeleteAll();
    public static void Save() => store.Value.Save(flush: false);

    sealed class Store : IDisposable
    {
        const float SecondsToSaving = 5;

        readonly SafeFile file = new(Path.Combine(App.Current.Settings.DataFolder, "preferences.json"));
        readonly JsonObject values;
        bool changed, savingSoon;

        public Store()
        {
            values = file.Read(content => JsonNode.Parse(content) as JsonObject).Value ?? [];
            App.FocusChanged += focus => { if (!focus) Save(flush: true); };
            App.Quitting += () => Save(flush: true);
        }

        /// <summary>A value of another kind counts as missing.</summary>
        public T Get<T>(string key, T missing) =>
            values.TryGetPropertyValue(key, out var node) && node is JsonValue value && value.TryGetValue(out T? found) ? found : missing;

        public void Set<T>(string key, T value, bool saveNow)
        {
            values[key] = JsonValue.Create(value);
            Change();
            if (saveNow) Save(flush: false);
        }

        public bool Has(string key) => values.ContainsKey(key);

        public void Delete(string key)
        {
            if (values.Remove(key)) Change();
        }

        public void DeleteAll()
        {
            values.Clear();
            Change();
        }

        public void Save(bool flush)
        {
            if (!changed) return;
            if (file.Write(JsonSerializer.SerializeToUtf8Bytes(values), flush) is { } problem) App.Log.Error("saving preferences", problem);
            else changed = false;
        }

        // Those who leave last may still have changed something.
        public void Dispose() => Save(flush: true);

        void Change()
        {
            changed = true;
            if (savingSoon) return;
            savingSoon = true;
            App.After(SecondsToSaving, () =>
            {
                savingSoon = false;
                Save(flush: false);
            });
        }
    }
}
