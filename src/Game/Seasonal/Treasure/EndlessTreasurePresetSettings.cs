using Hopreel.Common.Gifts;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>The treasures in the ground, from the top down: content/settings/EndlessTreasurePresetSettings.json.</summary>
public sealed class EndlessTreasurePresetSettings
{
    static readonly PerRun<EndlessTreasurePresetSettings> current = new(ResourceManager.GetNewestSettings<EndlessTreasurePresetSettings>);

    public List<Step> steps = [];

    /// <summary>How many of the last steps are repeated endlessly below them.</summary>
    public int repeated = 3;

    /// <summary>The part of the fair that is visible above the grass, as in MapLayers.json.</summary>
    public List<PlacedPicture> surface = [];

    /// <summary>The settings, with changes from content bundles. New changes count from the next start of the game on.</summary>
    public static EndlessTreasurePresetSettings Current => current.Value;

    public sealed class Step
    {
        /// <summary>The key of the product that has to be bought here, which the shop hands over. Empty for a free treasure.</summary>
        public string productID = "";

        /// <summary>The gifts of a free treasure.</summary>
        public GiftPack reward = new();

        /// <summary>A picture of something else that lies beside the treasure. Empty for nothing.</summary>
        public string beside = "";
    }
}
