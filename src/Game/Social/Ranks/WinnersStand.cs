using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>Three steps for the first three of a ranking, who jump onto them.</summary>
public sealed class WinnersStand : Image
{
    const float Growing = .4f, Delay = .12f;

    /// <summary>How far above the upper edge of a panel it begins.</summary>
    public const float Foot = 44;

    const float Side = 120;

    static readonly (float X, float Y)[] steps = [(0, 186), (-190, 122), (190, 86)];

    readonly SceneObject winners = new("Winners") { Anchor = Anchor.Bottom };
    string shown = "";

    public WinnersStand() : base("social/winners-stand") => Add(winners);

    public void Clear()
    {
        shown = "";
        winners.DestroyChildren();
    }

    /// <summary>Those who stand there already stay.</summary>
    /// <param name="players">The best first.</param>
    public void Show(IEnumerable<FriendInfoS> players) => Show(players, static player => $"{player.usertag} {player.avatar} {player.fbavatarurl}", static player =>
    {
        var picture = new PlayerIcon(Side);
        picture.Show(player);
        return picture;
    });

    /// <inheritdoc cref="Show(IEnumerable{FriendInfoS})"/>
    public void Show(IEnumerable<ClanInfoS> clans) => Show(clans, static clan => $"{clan.clantag} {clan.badge}", static clan =>
    {
        var badge = new ClanBadge(Side);
        badge.Show(clan.badge);
        return badge;
    });

    /// <summary>Three of the same.</summary>
    public void Show(string picture) => Show(steps, _ => picture, _ => new KitIcon(picture, Side));

    void Show<T>(IEnumerable<T> all, Func<T, string> look, Func<T, SceneObject> draw)
    {
        T[] best = [.. all.Take(steps.Length)];
        string now = string.Join('\n', best.Select(look));
        if (now == shown) return;
        Clear();
        shown = now;
        foreach (var (picture, step) in best.Select(draw).Zip(steps))
        {
            picture.Pivot = new(.5f, 0);
            picture.Position = new(step.X, step.Y);
            winners.Add(picture).ScaleFrom(0, Growing).Ease(Ease.OutBack).Delay(Delay * winners.Children.Count);
        }
    }
}
