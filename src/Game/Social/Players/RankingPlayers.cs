using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Players;

/// <summary>Others who play, by name and picture. They are fetched once and kept, so that one meets them offline, too.</summary>
public sealed class RankingPlayers : SceneSingleton<RankingPlayers>
{
    const int Wanted = 35, Kept = 29;

    readonly KeptFile file;
    readonly string folder = Path.Combine(App.Current.Settings.DataFolder, "Images");
    readonly Dictionary<int, Picture> pictures = [];
    List<FacebookPlayerSimpleData> players;

    public RankingPlayers()
    {
        file = new("playerInfo.json", () => Encoding.UTF8.GetBytes(StringCipher.Encrypt(FieldJson.Write(players!), StringCipher.FilePassPhrase)));
        players = file.Read((content, _) =>
            FieldJson.Read<List<FacebookPlayerSimpleData>>(StringCipher.Decrypt(Encoding.UTF8.GetString(content), StringCipher.FilePassPhrase))).Value ?? [];
    }

    /// <summary>One of them, with his picture; null as long as none has come.</summary>
    public (string Name, Picture Picture)? Meet()
    {
        int first = App.Random.Range(0, players.Count);
        for (int i = 0; i < players.Count; i++)
        {
            int met = (first + i) % players.Count;
            if (PictureOf(met) is { } picture) return (KitName.Plain(players[met].fbname), picture);
        }
        return null;
    }

    protected override void OnStart()
    {
        if (players.Count == 0 || !Enumerable.Range(0, players.Count).All(number => File.Exists(FileOf(number)))) Run(Fetch());
    }

    // Names may hold anything, so files go by numbers.
    string FileOf(int number) => Path.Combine(folder, $"{number}.png");

    Picture? PictureOf(int number)
    {
        if (pictures.TryGetValue(number, out var known)) return known;
        if (!File.Exists(FileOf(number)) || !ArtStore.TryDecode(players[number].fbname, File.ReadAllBytes(FileOf(number)), out var picture)) return null;
        return pictures[number] = picture;
    }

    IEnumerator<Wait> Fetch()
    {
        yield return Wait.Until(() => GameServer.Instance!.IsOnline);
        var list = GameServer.Instance!.Ask<PlayerList>("facebook.playerlist", new JsonObject { ["usertag"] = AppUtils.GetUserTag(), ["count"] = Wanted });
        yield return Wait.For(list);
        if (list.Answer!.data is not { fbPlayerList.Count: > 0 } answer) yield break;
        players = [.. answer.fbPlayerList.Take(Kept)];
        file.Save();
        pictures.Clear();
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        Directory.CreateDirectory(folder);
        for (int i = 0; i < players.Count; i++)
        {
            if (!PlayerPictures.IsOurs(players[i].fbpic)) continue;
            using var picture = new Download(players[i].fbpic);
            yield return Wait.For(Run(picture.Arrive()));
            if (picture.Bytes is { } bytes) new SafeFile(FileOf(i)).Write(bytes);
        }
    }

    sealed class PlayerList
    {
        public List<FacebookPlayerSimpleData> fbPlayerList = [];
    }
}
