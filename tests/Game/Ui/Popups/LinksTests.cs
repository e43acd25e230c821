/*
 * Checks which addresses the game opens, copies or hides. A FakeDevice takes the place of
 * Device.Current and records the opened addresses, so no browser or mail program is needed. It has
 * to be set before the action under test. Page addresses come from the general settings or from
 * the texts, and the tests change them there while the game runs.
 */
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Social.Sharing;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Ui.Popups;

public sealed class LinksTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Links_to_pages_outside_the_game_are_shown_only_if_their_addresses_are_set(bool areSet)
    {
        using var game = GameHost.StartOnMap();
        var device = new FakeDevice();
        Device.Current = device;
        // The second case uses words that are no address instead of an empty setting, so the value
        // itself has to be checked.
        if (areSet)
            WebPages.SetAll();
        else
            ResourceManager.GetGeneralSettings().socialLinksPage = "no address";

        game.Choose("Tab.Settings");
        Assert.Equal((areSet, areSet), (game.Find("SettingsWindow.Help") != null, game.Find("SettingsWindow.Rate") != null));
        game.Choose("SettingsWindow.About");
        Assert.Equal(areSet, game.Find("YouTube") != null);
        if (areSet)
            game.Choose("YouTube");
        // The closing & shows that more parameters follow the name of the app.
        Assert.Equal(areSet, device.Opened.Exists(page => page.AbsoluteUri.StartsWith("https://example.com/follow?app=youtube&")));
        UIMainController.Instance.CloseAllWindowByEscape();
        game.Step(1);

        // A bet, 80 spins, a win and four days make it a good moment to ask for a rating, so the
        // missing address alone can turn the answer to false.
        MachineStatistics.Instance.OnBet(1, manual: true);
        StorageController.Progress.Spin = 80;
        MachineStatistics.Instance.OnSpinWinCoin(20);
        game.Skip(TimeSpan.FromDays(4));
        Assert.Equal(areSet, UIRateUsPopup.IsGoodMoment(GameHost.Game));
        foreach (var type in Enum.GetValues<UIUpdatePopup.UpdateType>())
        {
            UIUpdatePopup.Tell(type);
            game.Step(1);
            Assert.Equal(areSet, game.IsOpen("UpdatePopup"));
            // Closed again so that the next type has to open the popup itself.
            if (areSet)
                UIMainController.Window<UIUpdatePopup>().CloseWindow();
        }
        Links.CopyForFriends("Come!");
        // Without an address the words stand alone, with no empty line after them.
        Assert.Equal(areSet ? "Come!\nhttps://example.com/update" : "Come!", App.Clipboard.Text);
        Assert.Empty(game.Errors);
    }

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

    /// <summary>
    /// The added parameter starts with ? if the address has no query yet, and with &amp; if it has
    /// one.
    /// </summary>
    [Theory]
    [InlineData("https://example.com/new", "https://example.com/new?app=")]
    [InlineData("https://example.com/details?id=7", "https://example.com/details?id=7&app=")]
    public void The_page_with_the_newest_build_keeps_its_own_query(string page, string opened)
    {
        using var game = GameHost.StartOnMap();
        var device = new FakeDevice();
        Device.Current = device;
        ResourceManager.GetGeneralSettings().updatePage = page;
        Links.OpenUpdate();
        Assert.StartsWith(opened, device.Opened[0].AbsoluteUri);
    }

    [Fact]
    public void A_mail_address_is_copied_to_the_clipboard_if_no_mail_program_opens()
    {
        using var game = GameHost.StartOnMap();
        // This device refuses to open anything, which leads to the clipboard and a message to the
        // player.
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
        // A bare + could be read as a space and a bare & would end the subject, so both must be
        // escaped.
        Assert.Contains("subject=1%20%2B%201%20%26%20more&body=", query);
        Assert.EndsWith("Coins: 70, level: 1", Uri.UnescapeDataString(query));
        Assert.Empty(host.Errors);
    }

    /// <summary>
    /// The # in two of the names must not be taken for the start of a code.
    /// </summary>
    [Theory, InlineData("The Moles of #BURROW"), InlineData("#1 in the World of Moles"), InlineData("k7m2qxab")]
    public void A_name_or_code_without_an_invitation_text_is_left_unchanged(string words) => Assert.Equal(words, Links.ExtractCode(words));

    [Fact]
    public void The_terms_open_in_the_game_unless_a_web_page_is_set_for_them()
    {
        using var game = GameHost.StartOnMap();
        var device = new FakeDevice();
        Device.Current = device;
        UIMainController.Open<UIAboutPopup>();
        game.Step(1);
        game.Choose("AcceptTerms.Terms");
        Assert.True(game.IsOpen("TermsPopup"));
        // Escape closes the terms but leaves the window below open, so the same button can be used
        // again.
        game.Press(Key.Escape).Step(1);
        Assert.Equal((false, true), (game.IsOpen("TermsPopup"), game.IsOpen("AboutPopup")));

        // Set while the window is open, so the address has to be looked up at the tap.
        WebPages.SetInTexts("AcceptTerms.TermsLink", "https://example.com/terms");
        game.Choose("AcceptTerms.Terms");
        Assert.Equal("https://example.com/terms", device.Opened.Single().AbsoluteUri);
        Assert.False(game.IsOpen("TermsPopup"));
    }
}
