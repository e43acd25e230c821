namespace Hopreel.Game.Social.Players;

/// <summary>All faces that players may have. The player looks into a crooked mirror, and takes the one that he likes best.</summary>
public sealed class UIFacesPopup : UIPopupWindow
{
    const int Columns = 4;
    const float CellSide = 182, FaceSide = 178, ChosenSide = 204;

    /// <summary>The row at the end is cut, so that one sees that more come.</summary>
    const float RowsSeen = 4.4f;

    /// <summary>How far the mirror begins above the panel's edge.</summary>
    const float Foot = -96;

    readonly FunMirror mirror = new();
    readonly KitList wall = new(Columns * CellSide, RowsSeen * CellSide);
    readonly Toggle[] faces;
    int chosen;

    public UIFacesPopup()
    {
        var group = new ToggleGroup();
        faces = [.. Faces.All.Select((face, place) =>
        {
            var cell = new Toggle
            {
                Name = $"Face {place + 1}", Size = new(CellSide), Group = group, Mark = new KitIcon("social/face-chosen", ChosenSide), Children = [new KitIcon(face, FaceSide)],
            };
            cell.Changed += isOn =>
            {
                if (!isOn) return;
                chosen = place;
                mirror.Show(face);
            };
            return cell;
        })];
    }

    static OwnProfile Own => OwnProfile.Instance!;

    /// <summary>A tap on somebody's face offers others: to the player himself, unless he has a picture that would hide them.</summary>
    public static bool IsFor(FriendInfoS player) => player.IsMe && !PlayerPictures.IsOurs(player.fbavatarurl);

    public override void OpenWindow()
    {
        string worn = Faces.Of(Own.Profile.usertag, Own.Avatar);
        var own = faces.Index().First(face => Faces.All[face.Index] == worn).Item;
        own.On = true;
        mirror.Show(worn);
        base.OpenWindow();
        wall.ScrollTo(own);
    }

    protected internal override void Layout()
    {
        wall.Rows.Add(new Grid(Columns) { Children = [.. faces] });
        var panel = new PopupPanel("Faces.Title")
        {
            Gap = 26, Padding = new(80, 60, 80, 70),
            Children = [wall, new KitButton(ButtonColour.Green, "Faces.Take", 420) { WhenClicked = Take }],
        };
        panel.StandBefore(mirror, Foot);
        Show(panel);
    }

    void Take()
    {
        Own.Wear($"{chosen + 1}");
        AudioManager.PlayUISound("finishsth");
        CloseWindow();
    }
}
