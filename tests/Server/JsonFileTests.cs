/*
 * Feeds a JsonFile alternating valid and broken versions of one file and checks which rows it
 * returns and how often it logs.
 */
using Hopreel.Server.Database;

namespace Hopreel.Tests.Server;

public class JsonFileTests : FolderTest
{
    [Fact]
    public void A_file_with_a_mistake_is_logged_once_and_its_last_valid_version_stays_in_use()
    {
        string path = Path.Combine(folder, "rows.json");
        var log = new List<string>();
        var file = new JsonFile<Row[]>(path);
        int hour = 0;
        void Write(string text)
        {
            File.WriteAllText(path, text);
            // Successive versions get write times an hour apart, from 1:00 to 4:00, so they differ
            // however quickly the test writes them.
            File.SetLastWriteTimeUtc(path, new DateTime(2030, 1, 1, ++hour, 0, 0, DateTimeKind.Utc));
        }
        Write("""[{ "name": "first" }]""");
        Assert.Equal([new("first")], file.Read(log.Add));
        foreach (string mistake in (string[])["""[{ "name": "second" """, """[{ "nane": "second" }]"""])
        {
            log.Clear();
            Write(mistake);
            for (int i = 0; i < 3; i++)
                Assert.Equal([new("first")], file.Read(log.Add));
            Assert.Single(log);
        }
        Write("""[{ "name": "second" }]""");
        Assert.Equal([new("second")], file.Read(log.Add));
    }

    /// <summary>
    /// Records compare by value, so newly parsed rows equal the expected ones.
    /// </summary>
    sealed record Row(string Name);
}
