using Hopreel.Engine.Motion;
using Hopreel.Game.Core.State;
using Hopreel.Game.Net.Content;
using Hopreel.Game.Ui.Audio;
using Hopreel.Game.Ui.Visual;
using Hopreel.Game.Ui.Windows;

namespace Hopreel.Game.Slot;

/// <summary>
/// A pick game over the slot machine, whose body hides meanwhile. It tells its opener once when it is over. What has been
/// won but not picked or paid when it closes, or the game ends, is picked blindly and given.
/// </summary>
public abstract class SLMiniGamePopup : UIPopupWindow
{
    const float TableTop = 640;

    Action? whenOver;
    SceneObject table = null!;
    bool isPlaying;

    /// <summary>Whether a pick is being played out.</summary>
    protected bool Clicked { get; set; }

    protected static SlotMachineSettings Content => ResourceManager.GetResource<SlotMachineSettings>("SlotMachineSettings") ?? new();

    protected abstract string TitleKey { get; }

    /// <summary>Sets up a new game. Call it before each opening.</summary>
    public virtual void SetData(Action? callback)
    {
        whenOver = callback;
        isPlaying = true;
        Clicked = false;
        table.Active = true;
        PreventWindowEscape(false);
        GameController.Instance?.InvokeSlotMachineBodyChanged(false);
    }

    public override void CloseWindow()
    {
        table.Active = false;
        Finish();
        base.CloseWindow();
    }

    /// <summary>Gives what the player has won here and not got yet.</summary>
    protected abstract void GiveRest();

    protected override void OnEnable() => App.Quitting += Finish;

    protected override void OnDisable()
    {
        App.Quitting -= Finish;
        Finish();
    }

    protected internal override void Layout()
    {
        // The machine's stage stands behind, so a hint of dusk is enough.
        var curtain = Add(new Cover { Colour = new(0x1a, 0x0b, 0x3a, 0x48) });
        table = Add(new SceneObject("Table") { Anchor = Anchor.Fill, Children = [new Ribbon(TitleKey) { Y = TableTop }] });
        WindowAnimation = new UITweenWindowAnimation(table, curtain);
        LayOut(table);
    }

    protected abstract void LayOut(SceneObject table);

    void Finish()
    {
        if (!isPlaying) return;
        isPlaying = false;
        GiveRest();
        Events.RaiseOnce(ref whenOver);
    }

    protected static void Sound(string name) => AudioManager.Instance?.PlayUISound(name);

    /// <summary>A plate that hides an amount until it is written on.</summary>
    protected static Label Plate(SceneObject table, float x, float y)
    {
        var plate = table.Add(new Image("kit/pill-counter") { X = x, Y = y, Width = 210, Height = 92 });
        return plate.Add(new Label("?", Styles.Gold) { Anchor = Anchor.Fill, Width = -50, Height = -20 });
    }

    /// <summary>An invisible button over something that can be picked.</summary>
    protected static Button Frame(SceneObject target, string name, Action pick)
    {
        var frame = target.Add(new Button { Name = name, Anchor = Anchor.Fill, Silent = true });
        frame.Clicked += pick;
        return frame;
    }

    /// <summary>Lets an effect burst at a place above a figure's foot and go by itself.</summary>
    protected static void Burst(SceneObject at, string effect, float x, float y)
    {
        if (!App.Templates.Has(effect) || App.Templates.Build(effect) is not { } burst) return;
        at.Add(burst).LocalPosition = new(x, y);
        burst.DestroyAfter(.96f);
    }

    /// <summary>A plate's amount pops out.</summary>
    protected static void Reveal(Label plate, string text)
    {
        plate.Text = text;
        plate.Scale = .3f;
        plate.ScaleTo(1, .35f).Ease(Ease.OutBack);
    }
}
