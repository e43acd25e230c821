/*
 * Checks that the device id belongs to the data folder: two hosts run one after the other on the
 * same folder agree, while a host without that folder gets a different id.
 */
namespace Hopreel.Tests.Game.Core.Foundation;

public class AppUtilsTests
{
    [Fact]
    public void The_device_id_stays_the_same_after_a_restart()
    {
        var folder = Directory.CreateTempSubdirectory("hopreel-");
        string id;
        using (new Host(dataFolder: folder.FullName))
            id = AppUtils.GetDeviceId();
        using (new Host(dataFolder: folder.FullName))
            Assert.Equal(id, AppUtils.GetDeviceId());
        using (new Host())
            Assert.NotEqual(id, AppUtils.GetDeviceId());
        folder.Delete(recursive: true);
    }
}
