using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Slot.Machine;

namespace Hopreel.Game.Slot.View;

/// <summary>
/// The sign on the booth for choosing a slot machine. Visible as soon as there are several machines. The chosen machine is lit. A tap chooses the next one.
/// </summary>
public sealed class MachineSign : Button
{
    public const string ObjectName = "MachineSign";

    const float BoardHeight = 168,
        WidthPerMachine = 122,
        Edges = 56,
        IconSide = 112,
        IconY = 11,
        GlowSide = 230,
        Foot = 254;

    const float UnchosenScale = .78f,
        UnchosenOpacity = .75f;

    const float ChangeSeconds = .45f;

    readonly Dictionary<string, KitIcon> icons = [];
    Image? light;

    public MachineSign()
        : base("machine/choice")
    {
        // The pivot is at the foot, because the sign wobbles on its posts.
        (Y, Pivot, Height) = (Foot, new(.5f, 0), BoardHeight);
        (Name, Silent) = (ObjectName, true);
        WhenClicked = ChooseNext;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        var game = GameController.Instance;
        game.OnSoftReset += OnSoftReset;
        WhenDestroyed(() => game.OnSoftReset -= OnSoftReset);
        Show();
    }

    // Called when another save has been loaded, in which the player may have chosen another machine.
    void OnSoftReset()
    {
        SlotMachines.RebuildWindows();
        Show();
    }

    void Show()
    {
        string[] names = SlotMachines.AvailableNames;
        Active = names.Length > 1;
        Width = names.Length * WidthPerMachine + Edges;
        icons.Clear();
        DestroyChildren();
        light = Add(
            new Image("kit/glow")
            {
                Width = GlowSide,
                Height = GlowSide,
                Tint = new(0xff, 0xd0, 0x5e),
                Glow = true,
                Y = IconY,
            }
        );
        for (int i = 0; i < names.Length; i++)
            icons[names[i]] = Add(
                new KitIcon(SlotMachines.Current.GetValueOrDefault(names[i], new()).icon, IconSide)
                {
                    X = (i - (names.Length - 1) / 2f) * WidthPerMachine,
                    Y = IconY,
                }
            );
        HighlightChosen(seconds: 0);
    }

    void HighlightChosen(float seconds)
    {
        foreach (var (machine, icon) in icons)
        {
            bool isChosen = machine == SlotMachines.ChosenName;
            icon.KillTweens();
            icon.ScaleTo(isChosen ? 1 : UnchosenScale, seconds).Ease(Ease.OutBack);
            icon.FadeTo(isChosen ? 1 : UnchosenOpacity, seconds);
            if (isChosen)
                light!.MoveXTo(icon.X, seconds).Ease(Ease.OutBack);
        }
    }

    void ChooseNext()
    {
        TooltipsController.MarkAsKnown(ObjectName);
        string[] names = SlotMachines.AvailableNames;
        SlotMachines.Choose(names[(Array.IndexOf(names, SlotMachines.ChosenName) + 1) % names.Length]);
        AudioManager.PlayUISound("machine_in");
        HighlightChosen(ChangeSeconds);
        this.KillTweens();
        Rotation = 7;
        this.RotateTo(0, 1.4f).Ease(Ease.OutElastic);
    }
}
