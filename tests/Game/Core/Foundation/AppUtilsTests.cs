using Hopreel.Phone;

namespace Hopreel.Tests.Game.Core.Foundation;

public class AppUtilsTests
{
    [Theory]
    [InlineData("https://example.com/a?b=c", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("calc.exe", false)]
    [InlineData("/usr/bin/true", false)]
    public void Only_web_and_mail_links_are_opened(string url, bool opens)
    {
        using var host = new Host();
        var device = new FakeDevice();
        Device.Current = device;
        Links.Open(url);
        Assert.Equal(opens, device.Opened.Count == 1);
    }

    [Fact]
    public void A_mail_address_is_copied_to_the_clipboard_if_no_mail_program_opens()
    {
        using var game = GameHost.StartOnMap();
        Device.Current = new FakeDevice { Opens = false };
        Links.Mail("help@example.com", "Help", "");
        Assert.Equal("help@example.com", App.Clipboard.Text);
        Assert.True(game.IsOpen("InformationTextPopup"));
    }

    [Fact]
    public void Subject_and_body_of_a_support_mail_are_escaped()
    {
        using var host = new Host();
        var device = new FakeDevice();
        Device.Current = device;
        Links.Mail("help@example.com", "1 + 1 & more", Links.GetReportIssueMail(70, 1));
        var query = device.Opened.Single().Query;
        Assert.Contains("subject=1%20%2B%201%20%26%20more&body=", query);
        Assert.EndsWith("Coins: 70, level: 1", Uri.UnescapeDataString(query));
        Assert.Empty(host.Errors);
    }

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
