/*
 * Checks that a size written through one WindowSizeFile is read through another on the same
 * folder, and that there is none before.
 */
using Hopreel.Desktop;

namespace Hopreel.Tests.Desktop;

public sealed class WindowSizeFileTests : FolderTest
{
    [Fact]
    public void The_next_start_reads_the_size_that_was_stored()
    {
        Assert.Null(new WindowSizeFile(folder).Read());
        new WindowSizeFile(folder).Write((540, 960));
        Assert.Equal((540, 960), new WindowSizeFile(folder).Read());
    }
}
