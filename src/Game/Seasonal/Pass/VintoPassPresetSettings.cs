using Hopreel.Common.Gifts;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The steps of the season pass and what they bring: content/settings/VintoPassPresetSettings.json.</summary>
public sealed class VintoPassPresetSettings
{
    static readonly PerRun<VintoPassPresetSettings> current = new(ResourceManager.GetNewestSettings<VintoPassPresetSettings>);

    public Symbols tokens = Symbols.Energy;

    /// <summary>Tokens that a season begins with.</summary>
    public int welcome;

    /// <summary>Tokens beyond the last step that put coins into the bank each time, how many, and how many it holds.</summary>
    public int bankGoal = 10, bankCoins, bankMost;

    public List<Step> steps = [];

    /// <summary>Newer content may bring it anew, from the next start on.</summary>
    public static VintoPassPresetSettings Current => current.Value;

    public sealed class Step
    {
        public int goal = 1;
        public GiftPack free = new(), paid = new();

        public GiftPack this[PassTrack track] => track == PassTrack.Free ? free : paid;
    }
}
