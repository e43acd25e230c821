using Hopreel.Common.Ui.Hud;
using Hopreel.Game;
using Hopreel.Game.Net;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Taps;

// What must be true at any moment.
partial class TapsTests
{
    static readonly string[] windows = [.. HopreelGame.Features.SelectMany(feature => feature.Windows).Select(window => window.Name)];

    void CheckBooks()
    {
        if (GameController.Instance is not { GameStarted: true } || StorageController.Instance.WaitForReapply)
            return;
        if (StorageController.Instance.DataRemove)
        {
            // The player has deleted all data, so the next start begins with a new player.
            players.Remove(host.App.Settings.Player);
            return;
        }
        if (books == null)
        {
            books = new(Player.Grants, problems.Add);
            // Records what the player has when the game quits, because they may have done something in the last frame.
            App.Quitting += () => Player.Latest = StorageController.Instance.DataRemove ? null : new();
            var (now, latest, earlier) = (new Wealth(StorageController.Instance.data, hasStarted: true), Player.Latest, Player.Earlier);
            Check(latest == null || now.Follows(latest) || now.Follows(earlier!), $"the player comes back with {now}\ninstead of {latest}\nor {earlier}");
        }
        books.Check();
        Player.Latest = new();
    }

    void CountWindows()
    {
        Check(playsElsewhere || !host.IsOpen("SavesResolverWindow"), "the player has only one save, but is asked to choose between two");
        foreach (string window in windows)
            if (!host.IsOpen(window))
                openWindows.Remove(window);
            else if (openWindows.Add(window))
                Windows[window] = Windows.GetValueOrDefault(window) + 1;
    }

    // Checks that the counters show what the player has, once all flying rewards have landed.
    void CheckCounters()
    {
        if (UIGameWindow.Instance!.TopContainerForFlyingTrans.Children.Count > 0)
            return;
        foreach (var counter in App.Root.GetAllInChildren<UICurrencyItem>().Where(counter => counter.Type != null))
            Check(
                counter.GetTextValue() == GameHost.Game.GetShownCurrency(counter.Type!.Value),
                $"the counter shows {counter.GetTextValue()} {counter.Type} instead of {GameHost.Game.GetShownCurrency(counter.Type!.Value)}"
            );
    }

    // Once the game has uploaded its save, checks that the player has received every gift of the server up to the last one in the save, and that they have as
    // much in the server's copy as in the game.
    void CheckServer()
    {
        if (!GameServer.Instance.IsServerUpToDate)
            return;
        using var records = new SqliteConnection($"Data Source={DatabaseFile};Pooling=False");
        records.Open();
        using var query = records.CreateCommand();
        query.CommandText = "SELECT number FROM grant WHERE player = $player AND number <= $last";
        query.Parameters.AddWithValue("$player", AppUtils.GetUserTag());
        query.Parameters.AddWithValue("$last", StorageController.Progress.LastGrant);
        using (var rows = query.ExecuteReader())
            while (rows.Read())
                Check(Player.Grants.Contains(rows.GetInt64(0)), $"grant {rows.GetInt64(0)} was skipped");
        query.CommandText = "SELECT state FROM save WHERE player = $player AND date >= $date";
        query.Parameters.AddWithValue("$date", StorageController.Progress.LastSaveDate);
        // The game has yet to notice that the operator has restored a backup.
        var state = (byte[]?)query.ExecuteScalar();
        if (state == null && wasRestored)
            return;
        var copy = FieldJson.Read<SaveUserData>(state!);
        // A copy sent by the player's other computer is newer. The game has yet to hear of it.
        if (copy.progressData.deviceid == device.Id)
            Check(new Wealth(copy).Follows(new()), $"{new Wealth(copy)} on the server\ninstead of {new Wealth()}");
    }

    // Checks that objects are destroyed when they are no longer needed. Only closed windows are kept for later.
    void CheckObjects()
    {
        const int maxCount = 10000;
        int count = App.Root.GetAllInChildren<SceneObject>(includeInactive: true).Count;
        Check(count < maxCount, $"{count} objects exist: some are never destroyed");
    }

    void CheckErrors()
    {
        // When a game crashes, the server may receive only part of a request.
        string[] wrong = [.. problems, .. host.Errors, .. log.ToArray().Where(connection => !connection.EndsWith("Unexpected end of request content."))];
        Check(wrong.Length == 0, string.Join('\n', wrong));
    }

    void Check(bool holds, string problem) => Assert.True(holds, $"{problem}\nwindows: {UIMainController.Instance.GetAllActiveWindowNameId()}\n{story}");
}
