using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// The sign on the booth for choosing a slot machine, visible as soon as there is more than one. The chosen machine is lit. A tap chooses the next one.
/// </summary>
public sealed class MachineSign : Button
{
    public const string Called = "MachineSign";

    const float BoardHeight = 168, EachWidth = 122, Edges = 56, IconSide = 112, IconY = 11, GlowSide = 230, Foot = 254;

    /// <summary>Scale and opacity of the machines that are not chosen.</summary>
    const float WaitingScale = .78f, WaitingLight = .75f;

    const float TurnSeconds = .45f;

    readonly Dictionary<string, KitIcon> icons = [];
    Image? light;

    public MachineSign() : base("machine/choice")
    {
        // The pivot is at the foot, because the sign wobbles on its posts.
        (Name, Y, Pivot, Height, Silent) = (Called, Foot, new(.5f, 0), BoardHeight, true);
        WhenClicked = ChooseNext;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        var game = GameController.Instance!;
        game.OnSoftReset += Renew;
        WhenDestroyed(() => game.OnSoftReset -= Renew);
        Show();
    }

    // Another save has been loaded, in which another machine may be chosen.
    void Renew()
    {
        SlotMachines.PutUp();
        Show();
    }

    void Show()
    {
        string[] open = SlotMachines.Open;
        Active = open.Length > 1;
        Width = open.Length * EachWidth + Edges;
        icons.Clear();
        DestroyChildren();
        light = Add(new Image("kit/glow") { Width = GlowSide, Height = GlowSide, Tint = new(0xff, 0xd0, 0x5e), Glow = true, Y = IconY });
        for (int i = 0; i < open.Length; i++)
            icons[open[i]] = Add(new KitIcon(SlotMachines.Current.GetValueOrDefault(open[i], new()).icon, IconSide) { X = (i - (open.Length - 1) / 2f) * EachWidth, Y = IconY });
        Light(seconds: 0);
    }

    void Light(float seconds)
    {
        foreach (var (machine, icon) in icons)
        {
            bool isPlayed = machine == SlotMachines.Played;
            icon.KillTweens();
            icon.ScaleTo(isPlayed ? 1 : WaitingScale, seconds).Ease(Ease.OutBack);
            icon.FadeTo(isPlayed ? 1 : WaitingLight, seconds);
            if (isPlayed) light!.MoveXTo(icon.X, seconds).Ease(Ease.OutBack);
        }
    }

    void ChooseNext()
    {
        TooltipsController.LeaveOut(Called);
        string[] open = SlotMachines.Open;
        SlotMachines.Choose(open[(Array.IndexOf(open, SlotMachines.Played) + 1) % open.Length]);
        AudioManager.PlayUISound("machine_in");
        Light(TurnSeconds);
        this.KillTweens();
        Rotation = 7;
        this.RotateTo(0, 1.4f).Ease(Ease.OutElastic);
    }
}
