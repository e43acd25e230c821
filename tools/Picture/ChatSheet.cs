using Hopreel.Common.Core.Foundation;
using Hopreel.Game.Social.Clans.Chat;
using Hopreel.Game.Social.Players;

namespace Hopreel.Picture;

/// <summary>All kinds of messages in a clan chat, from other players and from the player.</summary>
sealed class ChatSheet : SceneObject
{
    public ChatSheet()
    {
        Anchor = Anchor.Fill;
        Add(new ScreenOverlay { Colour = Styles.Night });
        PlayerPictures.EnsureCreated();
        // All messages share this time, 4000000 ms or about 67 minutes ago, so their age does not
        // depend on the day the sheet is made.
        string now = $"{DateTimeUtils.GetCurrentTimeInMs() - 4000000}";
        var rows = new Column(14);
        foreach (
            string content in (string[])
                [
                    "usertag@;MAPLE@@usernick@;Maple@@type@;0@@topic@;Talk.Any@@line@;3",
                    "usertag@;BARLEY@@usernick@;Barley with a name that never ends at all@@type@;0@@topic@;Talk.Greet@@line@;0@@about@;Zoë",
                    "usertag@;ZOE@@usernick@;Zoë@@type@;0@@topic@;Clan.Came@@line@;0@@about@;Zoë",
                    "usertag@;@@type@;0@@topic@;Clan.Came",
                    "usertag@;PIP@@usernick@;Pip@@type@;1@@received@;1@@request@;5@@answered@;0@@speaks@;1",
                    "usertag@;OONA@@usernick@;Oona@@type@;1@@received@;3@@request@;8@@answered@;1",
                    "usertag@;@@usernick@;Zoë@@type@;1@@received@;2@@request@;8@@answered@;0",
                    "usertag@;WREN@@usernick@;Wren@@type@;1@@received@;2@@request@;99@@answered@;0",
                    "usertag@;HAZEL@@usernick@;Hazel@@type@;1@@received@;2@@request@;99@@answered@;1",
                    "usertag@;@@usernick@;Zoë@@type@;1@@received@;2@@request@;99@@answered@;0",
                ]
        )
            rows.Add(new ClanChatRow()).Show(new ClanChatMsgS { timestamp = now, msgcontent = content }.Read()!);
        // The column is already filled when it becomes the panel's child.
        Add(
            new Image("kit/panel-popup")
            {
                Width = 920,
                Height = 1880,
                Children = [rows],
            }
        );
    }
}
