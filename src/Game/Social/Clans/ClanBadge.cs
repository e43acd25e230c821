using SkiaSharp;

namespace Hopreel.Game.Social.Clans;

/// <summary>The shield of a clan: its camp gives the colour, the clan has chosen the shape and what stands on it.</summary>
public sealed class ClanBadge : KitIcon
{
    const int Shapes = 3, Emblems = 6;
    const float EmblemShare = .56f, EmblemRise = .03f;

    static readonly SKColor[] camps = [new(0xff, 0x8c, 0x6e), new(0x5f, 0xd6, 0xcb), new(0xb9, 0x92, 0xff)];

    readonly KitIcon emblem;

    public ClanBadge(float side) : base("icons/clan-badge-1", side) =>
        Add(emblem = new KitIcon("icons/clan-emblem-1", side * EmblemShare) { Y = side * EmblemRise });

    /// <param name="badge">As the clan's record has it.</param>
    public void Show(string badge)
    {
        Tint = camps[AppUtils.GetClanBadgeCamp(badge)];
        Picture = App.Art.Get($"icons/clan-badge-{Math.Clamp(AppUtils.GetClanBadgeBG(badge), 1, Shapes)}");
        emblem.Picture = App.Art.Get($"icons/clan-emblem-{Math.Clamp(AppUtils.GetClanBadgeIcon(badge), 1, Emblems)}");
    }
}
