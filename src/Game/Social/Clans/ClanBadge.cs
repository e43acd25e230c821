using SkiaSharp;

namespace Hopreel.Game.Social.Clans;

/// <summary>The shield of a clan: its camp gives the colour, the clan has chosen the ground and what stands on it.</summary>
public sealed class ClanBadge : KitIcon
{
    /// <summary>How many there are to choose from, beginning with 1; camps begin with 0.</summary>
    public const int Grounds = 8, Emblems = 24;

    const float EmblemShare = .56f, EmblemRise = .03f;

    /// <summary>Of each camp.</summary>
    public static readonly SKColor[] Colours = [new(0xff, 0x8c, 0x6e), new(0x5f, 0xd6, 0xcb), new(0xb9, 0x92, 0xff)];

    readonly KitIcon emblem;

    public ClanBadge(float side) : base("icons/clan-badge-1", side) =>
        Add(emblem = new KitIcon("icons/clan-emblem-1", side * EmblemShare) { Y = side * EmblemRise });

    /// <param name="badge">As the clan's record has it.</param>
    public void Show(string badge)
    {
        var (camp, ground, icon) = Read(badge);
        Tint = Colours[camp];
        Picture = App.Art.Get($"icons/clan-badge-{ground}");
        emblem.Picture = App.Art.Get($"icons/clan-emblem-{icon}");
    }

    /// <summary>The colour that its camp gives a clan.</summary>
    public static SKColor ColourOf(string badge) => Colours[Read(badge).Camp];

    /// <summary>Any of them.</summary>
    public static string Draw() => Write(App.Random.Range(0, Colours.Length), App.Random.Range(1, Grounds + 1), App.Random.Range(1, Emblems + 1));

    public static string Write(int camp, int ground, int emblem) => $"{camp}_{ground}_{emblem}";

    /// <summary>A badge is a text of three numbers: camp_ground_emblem. What is missing or no number is 1.</summary>
    public static (int Camp, int Ground, int Emblem) Read(string badge)
    {
        if (badge == "") return (0, 1, 1);
        var fields = badge.Split('_');
        int Field(int index) => index < fields.Length && int.TryParse(fields[index], out int value) && value >= 0 ? value : 1;
        return (Field(0) is var camp && camp < Colours.Length ? camp : 1, Math.Clamp(Field(1), 1, Grounds), Math.Clamp(Field(2), 1, Emblems));
    }
}
