using Hopreel.Game.Core.State;

namespace Hopreel.Game.Ui.Rewards;

/// <summary>What flies to the counters, by name. It lands in the size of a counter's icon.</summary>
public static class RewardTemplates
{
    const float Side = 84;

    public static void Register()
    {
        Add("FlyCoin", "icons/coins");
        Add("FlyStar", "icons/stars");
        Add("FlyChip", "icons/chip");
        Add("EffectCarrot", "icons/carrot");
        Add("EffectLives_Refill", "icons/heart");
        Add("EffectUnlimitedLives", "icons/heart-infinite");
        foreach (var type in Enum.GetNames<BoosterType>()) Add("Effect" + type.ToLowerInvariant(), "icons/" + type.ToLowerInvariant());
    }

    static void Add(string name, string picture) => App.Templates.Register(name, () => new Image(picture) { Width = Side, Height = Side });
}
