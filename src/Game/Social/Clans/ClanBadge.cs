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
        var (camp, shape, icon) = Read(badge);
        Tint = camps[camp];
        Picture = App.Art.Get($"icons/clan-badge-{shape}");
        emblem.Picture = App.Art.Get($"icons/clan-emblem-{icon}");
    }

    /// <summary>A badge is a text of three numbers: camp_shape_emblem. What is missing or no number is 1.</summary>
    public static (int Camp, int Shape, int Emblem) Read(string badge)
    {
        if (badge == "") return (0, 1, 1);
        var fields = badge.Split('_');
        int Field(int index) => index < fields.Length && int.TryParse(fields[index], out int value) && value >= 0 ? value : 1;
        return (Field(0) is var camp && camp < camps.Length ? camp : 1, Math.Clamp(Field(1), 1, Shapes), Math.Clamp(Field(2), 1, Emblems));
    }
}
