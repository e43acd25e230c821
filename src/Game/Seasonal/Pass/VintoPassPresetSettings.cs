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

    /// <summary>The bank after the last step: how many tokens bring coins into it, how many coins they bring, and how many it can hold.</summary>
    public int bankGoal = 10,
        bankCoins,
        bankMost;

    public List<Step> steps = [];

    /// <summary>The settings, with changes from content bundles. New changes count from the next start of the game on.</summary>
    public static VintoPassPresetSettings Current => current.Value;

    public sealed class Step
    {
        public int goal = 1;
        public GiftPack free = new(),
            paid = new();

        public GiftPack this[PassTrack track] => track == PassTrack.Free ? free : paid;
    }
}
