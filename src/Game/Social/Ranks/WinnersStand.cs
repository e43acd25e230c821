using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>Three steps with the pictures of the first three of a ranking.</summary>
public sealed class WinnersStand : Image
{
    const float GrowSeconds = .4f,
        SecondsBetweenWinners = .12f;

    /// <summary>Position of the stand's lower edge above the panel's upper edge.</summary>
    public const float BottomY = 44;

    const float Side = 120;

    static readonly (float X, float Y)[] steps = [(0, 186), (-190, 122), (190, 86)];

    readonly SceneObject winners = new("Winners") { Anchor = Anchor.Bottom };
    string shown = "";

    public WinnersStand()
        : base("social/winners-stand") => Add(winners);

    public void Clear()
    {
        shown = "";
        winners.DestroyChildren();
    }

    /// <summary>Shows the pictures of the first three. Does nothing if they are already shown.</summary>
    /// <param name="players">The best comes first.</param>
    public void Show(IEnumerable<FriendInfoS> players) =>
        Show(
            players,
            static player => $"{player.usertag} {player.avatar} {player.fbavatarurl}",
            static player =>
            {
                var picture = new PlayerIcon(Side);
                picture.Show(player);
                return picture;
            }
        );

    /// <inheritdoc cref="Show(IEnumerable{FriendInfoS})"/>
    public void Show(IEnumerable<ClanInfoS> clans) =>
        Show(
            clans,
            static clan => $"{clan.clantag} {clan.badge}",
            static clan =>
            {
                var badge = new ClanBadge(Side);
                badge.Show(clan.badge);
                return badge;
            }
        );

    /// <summary>Shows the same picture three times.</summary>
    public void Show(string picture) => Show(steps, _ => picture, _ => new KitIcon(picture, Side));

    void Show<T>(IEnumerable<T> all, Func<T, string> look, Func<T, SceneObject> draw)
    {
        T[] best = [.. all.Take(steps.Length)];
        string now = string.Join('\n', best.Select(look));
        if (now == shown)
            return;
        Clear();
        shown = now;
        foreach (var (picture, step) in best.Select(draw).Zip(steps))
        {
            picture.Pivot = new(.5f, 0);
            picture.Position = new(step.X, step.Y);
            winners.Add(picture).ScaleFrom(0, GrowSeconds).Ease(Ease.OutBack).Delay(SecondsBetweenWinners * winners.Children.Count);
        }
    }
}
