namespace Hopreel.Game.Social.Players;

/// <summary>
/// Loads players' pictures and caches them while the game runs. Only pictures on the game server are loaded, so that no other server learns who plays. Players
/// without a picture, or whose picture cannot be loaded, get one of the game's <see cref="Faces"/>.
/// </summary>
public sealed class PlayerPictures : SceneSingleton<PlayerPictures>
{
    const float SecondsToRetry = 60;

    readonly Dictionary<string, string> addresses = [];

    // The key is the picture's address, because several players may share a picture. The value is null while the picture is being loaded.
    readonly Dictionary<string, Picture?> pictures = [];

    /// <summary>
    /// Returns null while the picture is being loaded. If <paramref name="player"/> contains no address of a picture, the last known address for the same
    /// player is used.
    /// </summary>
    public Picture? GetPicture(FriendInfoS player)
    {
        string address = player.fbavatarurl;
        if (address != "")
            addresses[player.usertag] = address;
        else
            address = addresses.GetValueOrDefault(player.usertag, "");
        if (pictures.TryGetValue(address, out var picture))
            return picture;
        if (!IsOnGameServer(address))
            return App.Art.Get(Faces.Of(player.usertag, player.IsMe && OwnProfile.Instance is { } own ? own.Avatar : player.avatar));
        pictures[address] = null;
        Run(Fetch(address));
        return null;
    }

    internal static bool IsOnGameServer(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var picture)
        && Uri.TryCreate(ResourceManager.GetGeneralSettings().GetBaseURL(), UriKind.Absolute, out var server)
        && picture.GetLeftPart(UriPartial.Authority) == server.GetLeftPart(UriPartial.Authority);

    protected override void Init() => App.Art.Preload(Faces.All);

    IEnumerator<Wait> Fetch(string address)
    {
        using var download = new Download(address);
        yield return Wait.For(Run(download.WaitUntilDoneOrStalled()));
        if (download.Bytes is { } bytes)
            App.RunInBackground(() => ArtStore.TryDecode(address, bytes, out var picture) ? picture : null, picture => AddToCache(address, picture));
        else
            AddToCache(address, null);
    }

    void AddToCache(string address, Picture? picture)
    {
        pictures[address] = picture ?? App.Art.Get(Faces.Of(address));
        if (picture != null)
            return;
        App.Log.Info($"no picture from {address}");
        App.After(SecondsToRetry, () => pictures.Remove(address));
    }
}
