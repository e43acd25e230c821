/*
 * Takes the same folder three times to check that a second take, spelled with a trailing "/.",
 * shows up once as a call at the holder and returns null, while a waiting third succeeds after
 * Dispose.
 */
namespace Hopreel.Tests.Engine.Storage;

public sealed class FolderLockTests : FolderTest
{
    [Fact]
    public async Task A_second_start_calls_the_first_and_gets_the_folder_once_that_has_ended()
    {
        var first = FolderLock.Take(folder)!;
        Assert.False(first.WasCalled());

        var second = Task.Run(() => FolderLock.Take(folder + "/."));
        while (!first.WasCalled() && !second.IsCompleted) await Task.Delay(1);
        Assert.Null(await second);
        Assert.False(first.WasCalled());

        var third = Task.Run(() => FolderLock.Take(folder));
        await Task.Delay(50);
        first.Dispose();
        using var taken = await third;
        Assert.NotNull(taken);
    }
}
