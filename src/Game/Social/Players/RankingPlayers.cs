using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Players;

/// <summary>
/// Other players, friends among them, whom the player meets in the game. They are loaded with each login and stored, so that they also appear offline.
/// </summary>
public sealed class RankingPlayers : SceneSingleton<RankingPlayers>
{
    const int MaxPlayers = 29;

    /// <summary>Probability that <see cref="PickRandom"/> returns a friend, if both friends and other players are known.</summary>
    const float FriendProbability = .4f;

    readonly DataFile file;
    List<KnownPlayer> players;

    public RankingPlayers()
    {
        file = new("playerInfo.json", () => Encoding.UTF8.GetBytes(StringCipher.Encrypt(FieldJson.Write(players!), StringCipher.FilePassPhrase)));
        players = file.Read(
            (content, _) => FieldJson.Read<List<KnownPlayer>>(StringCipher.Decrypt(Encoding.UTF8.GetString(content), StringCipher.FilePassPhrase))
        ).Value
            ?? [];
    }

    /// <summary>Returns a random player; null if none is known yet.</summary>
    public KnownPlayer? PickRandom()
    {
        bool wantsFriend = App.Random.Value < FriendProbability;
        var some = players.FindAll(player => player.friend == wantsFriend) is { Count: > 0 } fitting ? fitting : players;
        return some.Count > 0 ? some[App.Random.Range(0, some.Count)] : null;
    }

    // Loads the players again with each login, because their names and the player's friends may have changed.
    protected override void OnStart()
    {
        GameServer.Instance.LoggedIn += () => Run(Fetch());
        GameController.Instance.DataRemoved += file.Delete;
    }

    IEnumerator<Wait> Fetch()
    {
        var list = GameServer.Instance.Ask<PlayerList>("facebook.playerlist", new JsonObject { ["usertag"] = AppUtils.GetUserTag(), ["count"] = MaxPlayers });
        yield return Wait.For(list);
        if (list.Answer!.data is not { fbPlayerList.Count: > 0 } answer)
            yield break;
        players = answer.fbPlayerList;
        file.Save();
    }

    sealed class PlayerList
    {
        public List<KnownPlayer> fbPlayerList = [];
    }
}
