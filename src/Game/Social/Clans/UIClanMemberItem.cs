using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <param name="Place">Rank within the clan, counted from 0.</param>
public readonly record struct ClanMember(int Place, FriendInfoS Player, bool IsFounder);

/// <summary>
/// A row for a member of a clan, with the number of lives that they have given and received. The founder wears a crown. A tap opens the member's profile.
/// </summary>
public sealed class UIClanMemberItem : RankRow, IView<ClanMember>
{
    const float CrownSide = 50,
        HeartSide = 46,
        NumberWidth = 60;

    readonly PlayerIcon picture;
    readonly KitIcon crown = new("icons/crown", CrownSide)
    {
        Anchor = Anchor.Top,
        X = -26,
        Y = -2,
        Rotation = 16,
    };
    readonly Label given = CreateNumber(),
        received = CreateNumber();
    FriendInfoS? member;

    public UIClanMemberItem()
        : this(new(PictureSide)) { }

    UIClanMemberItem(PlayerIcon picture)
        : base(picture)
    {
        (this.picture = picture).Add(crown);
        BeforeScore.Width = HeartSide + NumberWidth;
        BeforeScore.Add(
            new Column(-2)
            {
                Children =
                [
                    new Row { Children = [new KitIcon("icons/send-heart", HeartSide), given] },
                    new Row { Children = [new KitIcon("icons/receive-heart", HeartSide), received] },
                ],
            }
        );
        Clicked += () => UIUserProfilePopup.Open(member!);
    }

    public void Show(ClanMember data)
    {
        (int place, member, crown.Active) = data;
        Name = member.usertag;
        picture.Show(member);
        given.Text = Language.FormatNumber(member.livesdonated);
        received.Text = Language.FormatNumber(member.livesreceived);
        Show(
            place,
            member.DisplayName,
            Language.Get(member.online > 0 ? "clan.levelonline" : "HUD.Level", member.level),
            member.totalscore,
            member.IsMe,
            member.HasPass
        );
    }

    static Label CreateNumber() => new("", Styles.Small with { Size = 32 }) { Width = NumberWidth, Height = HeartSide };
}
