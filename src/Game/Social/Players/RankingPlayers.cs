using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Players;

/// <summary>Others who play. They are fetched once and kept, so that one meets them offline, too.</summary>
public sealed class RankingPlayers : SceneSingleton<RankingPlayers>
{
    const int Kept = 29;

    readonly KeptFile file;
    List<KnownPlayer> players;

    public RankingPlayers()
    {
        file = new("playerInfo.json", () => Encoding.UTF8.GetBytes(StringCipher.Encrypt(FieldJson.Write(players!), StringCipher.FilePassPhrase)));
        players = file.Read((content, _) =>
            FieldJson.Read<List<KnownPlayer>>(StringCipher.Decrypt(Encoding.UTF8.GetString(content), StringCipher.FilePassPhrase))).Value ?? [];
    }

    /// <summary>One of them; null as long as none is known.</summary>
    public KnownPlayer? Meet() => players.Count > 0 ? players[App.Random.Range(0, players.Count)] : null;

    protected override void OnStart()
    {
        // Older games did not keep their tags.
        if (players.TrueForAll(static player => player.usertag == "")) Run(Fetch());
    }

    IEnumerator<Wait> Fetch()
    {
        yield return Wait.Until(() => GameServer.Instance!.IsOnline);
        var list = GameServer.Instance!.Ask<PlayerList>("facebook.playerlist", new JsonObject { ["usertag"] = AppUtils.GetUserTag(), ["count"] = Kept });
        yield return Wait.For(list);
        if (list.Answer!.data is not { fbPlayerList.Count: > 0 } answer) yield break;
        players = answer.fbPlayerList;
        file.Save();
    }

    sealed class PlayerList
    {
        public List<KnownPlayer> fbPlayerList = [];
    }
}
