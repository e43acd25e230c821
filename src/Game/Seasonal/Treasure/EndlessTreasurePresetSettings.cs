using Hopreel.Common.Gifts;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>The treasures in the ground, from the top down: content/settings/EndlessTreasurePresetSettings.json.</summary>
public sealed class EndlessTreasurePresetSettings
{
    static readonly PerRun<EndlessTreasurePresetSettings> current = new(ResourceManager.GetNewestSettings<EndlessTreasurePresetSettings>);

    public List<Step> steps = [];

    /// <summary>How many steps at the end of the list are repeated endlessly, because the ground has no bottom.</summary>
    public int repeated = 3;

    /// <summary>The part of the fair (the map) that is visible above the grass, in the format of MapLayers.json.</summary>
    public List<PlacedPicture> surface = [];

    /// <summary>The settings, with changes from content bundles. A bundle that arrives during the game takes effect at the next start.</summary>
    public static EndlessTreasurePresetSettings Current => current.Value;

    public sealed class Step
    {
        /// <summary>Key of the product that the player buys to get this treasure. The product contains the gifts. Empty for a free treasure.</summary>
        public string productID = "";

        /// <summary>The gifts of a free treasure.</summary>
        public GiftPack reward = new();

        /// <summary>A picture of something else that lies beside the treasure. Empty for nothing.</summary>
        public string beside = "";
    }
}
