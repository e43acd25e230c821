namespace Hopreel.Game.Ui.Hud;

/// <summary>Icons that come and go with what they tell of, such as a sale. Only the newest are seen: more would hide the map.</summary>
public sealed class PassingIcons(float gap) : Column(gap)
{
    const int Most = 2;

    public void Show(MapIcon icon) => Insert(0, icon);

    protected override void OnUpdate()
    {
        for (int i = 0; i < Children.Count; i++) Children[i].Active = i < Most;
    }
}
