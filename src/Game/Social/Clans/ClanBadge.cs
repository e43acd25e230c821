using SkiaSharp;

namespace Hopreel.Game.Social.Clans;

/// <summary>
/// A clan's badge: a shield with an emblem. The founder chooses the camp (the shield's colour), the ground (its shape and pattern) and the emblem.
/// </summary>
public sealed class ClanBadge : KitIcon
{
    /// <summary>Number of different grounds. They are counted from 1.</summary>
    public const int GroundCount = 8;

    /// <summary>Number of different emblems. They are counted from 1.</summary>
    public const int EmblemCount = 24;

    const float EmblemShare = .56f,
        EmblemRise = .03f;

    /// <summary>The colour of each camp. Camps are counted from 0.</summary>
    public static readonly SKColor[] Colours = [new(0xff, 0x8c, 0x6e), new(0x5f, 0xd6, 0xcb), new(0xb9, 0x92, 0xff)];

    readonly KitIcon emblem;

    public ClanBadge(float side)
        : base("icons/clan-badge-1", side) => Add(emblem = new KitIcon("icons/clan-emblem-1", side * EmblemShare) { Y = side * EmblemRise });

    /// <param name="badge">The badge as a text, see <see cref="Read"/>.</param>
    public void Show(string badge)
    {
        var (camp, ground, icon) = Read(badge);
        Tint = Colours[camp];
        Picture = App.Art.Get($"icons/clan-badge-{ground}");
        emblem.Picture = App.Art.Get($"icons/clan-emblem-{icon}");
    }

    /// <summary>Returns the colour of the clan's camp.</summary>
    public static SKColor GetColour(string badge) => Colours[Read(badge).Camp];

    public static string CreateRandom() =>
        Write(App.Random.Range(0, Colours.Length), App.Random.Range(1, GroundCount + 1), App.Random.Range(1, EmblemCount + 1));

    public static string Write(int camp, int ground, int emblem) => $"{camp}_{ground}_{emblem}";

    /// <summary>
    /// Reads a badge from its text, which has three numbers: camp_ground_emblem. Missing and unreadable numbers count as 1, and so does an unknown camp. For
    /// a ground or an emblem that does not exist, the nearest number is used. An empty text is 0_1_1.
    /// </summary>
    public static (int Camp, int Ground, int Emblem) Read(string badge)
    {
        if (badge == "")
            return (0, 1, 1);
        var fields = badge.Split('_');
        int camp = Field(0);
        return (camp < Colours.Length ? camp : 1, Math.Clamp(Field(1), 1, GroundCount), Math.Clamp(Field(2), 1, EmblemCount));

        int Field(int index) => index < fields.Length && int.TryParse(fields[index], out int value) && value >= 0 ? value : 1;
    }
}
