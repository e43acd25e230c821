using Hopreel.Common.Ui.Hud;
using Hopreel.Game;
using Hopreel.Game.Net;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Taps;

// What must be right at any moment.
partial class TapsTests
{
    static readonly string[] windows = [.. HopreelGame.Features.SelectMany(feature => feature.Windows).Select(window => window.Name)];

    void KeepBooks()
    {
        if (GameController.Instance is not { GameStarted: true } || StorageController.Instance!.WaitForReapply) return;
        if (StorageController.Instance.DataRemove)
        {
            // The next start meets somebody new.
            latest = null;
            grants.Clear();
            return;
        }
        if (books == null)
        {
            books = new(grants, problems.Add);
            // He may have done something in the last frame.
            App.Quitting += () => latest = StorageController.Instance.DataRemove ? null : new();
            var now = new Wealth(StorageController.Instance.data, hasCome: true);
            Check(latest == null || now.Follows(latest) || now.Follows(earlier!), $"{now}\nfor {latest}\nor {earlier}");
        }
        books.Check();
        latest = new();
    }

    void CountWindows()
    {
        Check(playsElsewhere || !host.IsOpen("SavesResolverWindow"), "he has one game, and is asked which");
        foreach (string window in windows)
            if (!host.IsOpen(window)) open.Remove(window);
            else if (open.Add(window)) Windows[window] = Windows.GetValueOrDefault(window) + 1;
    }

    // What he reads is what he has, once all that flies has landed.
    void CheckCounters()
    {
        if (UIGameWindow.Instance!.TopContainerForFlyingTrans.Children.Count > 0) return;
        foreach (var counter in App.Root.GetAllBelow<UICurrencyItem>().Where(counter => counter.Type != null))
            Check(counter.GetTextValue() == GameHost.Game.GetCurrency(counter.Type!.Value), $"{GameHost.Game.GetCurrency(counter.Type!.Value)} {counter.Type} for {counter.GetTextValue()} that he reads");
    }

    // It gave him each number up to the last that he has, and its copy of his save is what he has.
    void CheckServer()
    {
        if (!GameServer.Instance!.KnowsAll) return;
        using var records = new SqliteConnection($"Data Source={DatabaseFile};Pooling=False");
        records.Open();
        using var query = records.CreateCommand();
        query.CommandText = "SELECT number FROM grant WHERE player = $player AND number <= $last";
        query.Parameters.AddWithValue("$player", AppUtils.GetUserTag());
        query.Parameters.AddWithValue("$last", StorageController.Progress.LastGrant);
        using (var rows = query.ExecuteReader())
            while (rows.Read()) Check(grants.Contains(rows.GetInt64(0)), $"grant {rows.GetInt64(0)} was passed over");
        query.CommandText = "SELECT state FROM save WHERE player = $player";
        var copy = FieldJson.Read<SaveUserData>((byte[])query.ExecuteScalar()!);
        // Sent by the other computer, it is news that the game has yet to hear.
        if (copy.progressData.deviceid == device.Id) Check(new Wealth(copy).Follows(new()), $"{new Wealth(copy)} on the server\nfor {new Wealth()}");
    }

    // A closed window stays for the next time, and nothing else does.
    void CheckObjects()
    {
        const int most = 10000;
        int count = App.Root.GetAllBelow<SceneObject>(inactiveToo: true).Count;
        Check(count < most, $"{count} objects pile up");
    }

    void CheckErrors()
    {
        // Of a killed game the server hears half a question.
        string[] wrong = [.. problems, .. host.Errors, .. log.ToArray().Where(line => !line.EndsWith("Unexpected end of request content."))];
        Check(wrong.Length == 0, string.Join('\n', wrong));
    }

    void Check(bool holds, string problem) => Assert.True(holds, $"{problem}\nwindows: {UIMainController.Instance.GetAllActiveWindowNameId()}\n{story}");
}
