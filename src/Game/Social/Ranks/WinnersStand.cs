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

    public WinnersStand() : base("social/winners-stand") => Add(winners);

    public void Clear() => winners.DestroyChildren();

    /// <param name="players">The best first.</param>
    public void Show(IEnumerable<FriendInfoS> players) => Show(players.Select(static player =>
    {
        var picture = new PlayerIcon(Side);
        picture.Show(player);
        return picture;
    }));

    /// <inheritdoc cref="Show(IEnumerable{FriendInfoS})"/>
    public void Show(IEnumerable<ClanInfoS> clans) => Show(clans.Select(static clan =>
    {
        var badge = new ClanBadge(Side);
        badge.Show(clan.badge);
        return badge;
    }));

    /// <summary>Three of the same.</summary>
    public void Show(string picture) => Show(steps.Select(_ => new KitIcon(picture, Side)));

    void Show(IEnumerable<SceneObject> pictures)
    {
        Clear();
        foreach (var (picture, step) in pictures.Zip(steps))
        {
            picture.Pivot = new(.5f, 0);
            picture.Position = new(step.X, step.Y);
            winners.Add(picture).ScaleFrom(0, Growing).Ease(Ease.OutBack).Delay(Delay * winners.Children.Count);
        }
    }
}
