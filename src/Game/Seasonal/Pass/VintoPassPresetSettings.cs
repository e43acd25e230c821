using Hopreel.Common.Gifts;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The steps of the season pass and their gifts: content/settings/VintoPassPresetSettings.json.</summary>
public sealed class VintoPassPresetSettings
{
    static readonly PerRun<VintoPassPresetSettings> current = new(ResourceManager.GetNewestSettings<VintoPassPresetSettings>);

    public Symbols tokens = Symbols.Energy;

    /// <summary>Tokens that the player gets at the beginning of a season.</summary>
    public int welcome;

    /// <summary>After the last step: how many tokens bring the next coins into the bank.</summary>
    public int bankGoal = 10;

    /// <summary>How many coins come into the bank at a time.</summary>
    public int bankCoins;

    /// <summary>How many coins fit into the bank.</summary>
    public int bankMost;

    public List<Step> steps = [];

    /// <summary>The settings, with changes from content bundles. A bundle that arrives during the game takes effect at the next start.</summary>
    public static VintoPassPresetSettings Current => current.Value;

    public sealed class Step
    {
        public int goal = 1;
        public GiftPack free = new(),
            paid = new();

        public GiftPack this[PassTrack track] => track == PassTrack.Free ? free : paid;
    }
}
