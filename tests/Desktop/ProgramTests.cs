/*
 * Starts the built program as a process of its own and judges it by its files, its error output
 * and its exit code. RunUntil waits for a condition, then ends the program with a signal, so the
 * checks that follow see what an orderly end leaves behind.
 */
using System.Diagnostics;
using Hopreel.Tests.Server;

namespace Hopreel.Tests.Desktop;

/// <summary>Runs the program itself, with a window that no display shows.</summary>
public sealed class ProgramTests : ServerTest
{
    string Data => Path.Combine(folder, "player");

    [LinuxFact]
    public async Task The_program_plays_on_the_server_that_is_named_and_a_second_start_changes_nothing()
    {
        // The game hosted here and the program use the same folder, one after the other. The 1234
        // coins at the end are 1000 and these 234.
        using (GameHost.StartOnMap(Data))
            GameHost.Game.AddRewardCoins(234);
        await RunUntil(
            () => RunSql("SELECT count(*) FROM save") is 1L,
            ["--server", address],
            async () =>
            {
                // The first program still runs on the same folder. Reading to the end works
                // because this one gives up by itself.
                using var second = Start([]);
                Assert.Contains("running already", await second.StandardError.ReadToEndAsync());
            }
        );
        // Neither start has made a database here: the first uses the named server, the second gave
        // up.
        Assert.False(File.Exists(Path.Combine(Data, "server.db")));
        using (GameHost.StartOnMap(Data))
            Assert.Equal(1234, GameHost.Game.GetCoins());
    }

    [LinuxFact]
    public async Task The_programs_own_server_ends_with_it_and_its_database_file_alone_contains_everything()
    {
        string database = Path.Combine(Data, "server.db");
        await RunUntil(() => File.Exists(database + ".copy"), []);
        // SQLite deletes its write-ahead log when the last connection closes properly. A log left
        // behind could hold changes that the database file lacks.
        Assert.False(File.Exists(database + "-wal"));
        Assert.NotEqual(0L, RunSql("SELECT count(*) FROM player", database));
    }

    [LinuxFact]
    public async Task Without_a_display_the_program_says_why_it_cannot_open_its_window()
    {
        using var program = Start([], display: "none");
        Assert.Contains("none not available", await program.StandardError.ReadToEndAsync());
        await program.WaitForExitAsync();
        Assert.Equal(1, program.ExitCode);
    }

    /// <summary>Runs the program until a condition is true, and ends it with a signal.</summary>
    /// <param name="before">Called before the program is ended.</param>
    async Task RunUntil(Func<bool> condition, string[] options, Func<Task>? before = null)
    {
        using var program = Start(options);
        try
        {
            await WaitUntil(condition);
            await (before?.Invoke() ?? Task.CompletedTask);
            // Uses the shell's own "kill", because some computers lack the program.
            Process.Start("sh", ["-c", $"kill {program.Id}"]).Dispose();
            // Read before waiting for the exit: a program that fills the pipe would block and not
            // end.
            string errors = await program.StandardError.ReadToEndAsync();
            await program.WaitForExitAsync();
            Assert.True(program.ExitCode == 0, errors);
        }
        finally
        {
            // Ends a program whose condition did not come true in time. One that has ended already
            // is not affected.
            program.Kill();
        }
    }

    /// <summary>
    /// SDL's "dummy" driver needs no display. A name that SDL does not know makes opening the
    /// window fail.
    /// </summary>
    Process Start(string[] options, string display = "dummy") =>
        Process.Start(
            new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "Hopreel.Desktop.dll"), "--data", Data, "--mute", .. options])
            {
                RedirectStandardError = true,
                Environment = { ["SDL_VIDEO_DRIVER"] = display },
            }
        )!;
}
