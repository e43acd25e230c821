using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>A tent in the colour of a clan's camp. The clan's badge hangs in the entrance, and some members look out.</summary>
public sealed class ClanTent : Image
{
    /// <summary>Height of the tent's lower edge above the panel's upper edge. Negative, so that the panel hides the lowest part of the tent.</summary>
    public const float BottomY = -80;

    const float BadgeSide = 190,
        BadgeY = 262,
        LevelY = 194,
        FaceSide = 118,
        FaceRise = 50;

    const float RiseSeconds = .45f,
        SecondsBetweenFaces = .14f;

    static readonly float[] places = [-176, 176, -290, 290];

    readonly Image cloth = new("social/clan-tent-cloth") { Anchor = Anchor.Fill };
    readonly SceneObject faces = new("Faces") { Anchor = Anchor.Bottom };
    readonly ClanBadge badge = new(BadgeSide) { Anchor = Anchor.Bottom, Y = BadgeY };
    readonly Caption level = new("", Styles.Gold with { Size = 38, Outline = 6, Shadow = 3 }) { Anchor = Anchor.Bottom, Y = LevelY };
    string? shown;
    string shownMembers = "";

    public ClanTent()
        : base("social/clan-tent") => Add(cloth, faces, badge, level);

    /// <summary>How far things in front of the tent, such as tabs, reach above the panel's upper edge. The members' faces appear above them.</summary>
    public float FrontHeight { get; init; }

    /// <param name="reached">The clan's level; 0 if it is unknown or the clan does not exist yet.</param>
    public void Show(string badge, int reached = 0)
    {
        level.SetText(() => reached > 0 ? Language.Get("HUD.Level", reached) : "");
        if (badge == shown)
            return;
        shown = badge;
        this.badge.KillTweens();
        this.badge.Scale = 1;
        this.badge.ScaleFrom(.8f, RiseSeconds).Ease(Ease.OutBack);
        this.badge.Show(badge);
        cloth.Tint = ClanBadge.GetColour(badge);
    }

    public void Clear()
    {
        shownMembers = "";
        faces.DestroyChildren();
    }

    /// <summary>Shows a few members who look out, those who are online first. A tap on a face opens the member's profile.</summary>
    public void ShowMembers(IEnumerable<FriendInfoS> members)
    {
        FriendInfoS[] few = [.. members.OrderByDescending(static member => member.online > 0).Take(places.Length)];
        string now = string.Join('\n', few.Select(static member => $"{member.usertag} {member.avatar}"));
        if (now == shownMembers)
            return;
        Clear();
        shownMembers = now;
        float hidden = FrontHeight - BottomY - FaceSide,
            seen = FrontHeight - BottomY + FaceRise;
        foreach (var (member, x) in few.Zip(places))
        {
            var face = faces.Add(
                new PlayerButton(FaceSide)
                {
                    Name = member.usertag,
                    X = x,
                    Y = hidden,
                }
            );
            face.Children[0].AddComponent(new Bobbing { Reach = 5, Seconds = 3 });
            face.Show(member);
            Tweens.Value(hidden, seen, RiseSeconds, y => face.Y = y, face).Ease(Ease.OutBack).Delay(SecondsBetweenFaces * faces.Children.Count);
        }
    }
}
