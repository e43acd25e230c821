namespace Hopreel.Game.Social.Players;

/// <summary>Lets the player choose one of all faces. The chosen face is shown in a funhouse mirror.</summary>
public sealed class UIFacesPopup : UIPopupWindow
{
    const int Columns = 4;
    const float CellSide = 182,
        FaceSide = 178,
        ChosenSide = 204;

    /// <summary>Number of visible rows. The last one is cut off, to show that more follow.</summary>
    const float VisibleRows = 4.4f;

    /// <summary>Height of the mirror's lower edge above the panel's upper edge. Negative, so that the panel hides the lowest part of the mirror.</summary>
    const float MirrorBottomY = -96;

    readonly FunMirror mirror = new();
    readonly KitList wall = new(Columns * CellSide, VisibleRows * CellSide);
    readonly Toggle[] faces;
    int chosen;

    public UIFacesPopup()
    {
        var group = new ToggleGroup();
        faces =
        [
            .. Faces.All.Select(
                (face, place) =>
                {
                    var cell = new Toggle
                    {
                        Name = $"Face {place + 1}",
                        Size = new(CellSide),
                        Group = group,
                        Mark = new KitIcon("social/face-chosen", ChosenSide),
                        Children = [new KitIcon(face, FaceSide)],
                    };
                    cell.Changed += isOn =>
                    {
                        if (!isOn)
                            return;
                        chosen = place;
                        mirror.Show(face);
                    };
                    return cell;
                }
            ),
        ];
    }

    static OwnProfile Own => OwnProfile.Instance;

    /// <summary>
    /// Whether a tap on this player's face lets them choose another one: only the local player can, and only if no picture would hide the face.
    /// </summary>
    public static bool CanChangeFaceOf(FriendInfoS player) => player.IsMe && !PlayerPictures.IsOnGameServer(player.fbavatarurl);

    public override void OpenWindow()
    {
        string worn = Faces.Of(Own.Profile.usertag, Own.Avatar);
        var own = faces.Index().First(face => Faces.All[face.Index] == worn).Item;
        own.IsOn = true;
        mirror.Show(worn);
        base.OpenWindow();
        wall.ScrollTo(own);
    }

    protected internal override void Layout()
    {
        wall.Rows.Add(new Grid(Columns) { Children = [.. faces] });
        var panel = new PopupPanel("Faces.Title")
        {
            Gap = 26,
            Padding = new(80, 60, 80, 70),
            Children = [wall, new KitButton(ButtonColour.Green, "Faces.Take", 420) { WhenClicked = Take }],
        };
        panel.PutBehind(mirror, MirrorBottomY);
        Show(panel);
    }

    void Take()
    {
        Own.SetAvatar($"{chosen + 1}");
        AudioManager.PlayUISound("finishsth");
        CloseWindow();
    }
}
