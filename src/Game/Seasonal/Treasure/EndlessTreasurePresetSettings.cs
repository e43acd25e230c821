using Hopreel.Common.Gifts;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>What lies in the ground, from the top down: content/settings/EndlessTreasurePresetSettings.json.</summary>
public sealed class EndlessTreasurePresetSettings
{
    static readonly PerRun<EndlessTreasurePresetSettings> current = new(ResourceManager.GetNewestSettings<EndlessTreasurePresetSettings>);

    public List<Step> steps = [];

    /// <summary>So many of the last steps come again and again below them.</summary>
    public int repeated = 3;

    /// <summary>What is seen of the fair above the grass, as in MapLayers.json.</summary>
    public List<PlacedPicture> surface = [];

    /// <summary>Newer content may bring it anew, from the next start on.</summary>
    public static EndlessTreasurePresetSettings Current => current.Value;

    public sealed class Step
    {
        /// <summary>What has to be bought, by its key, and is handed over by the shop; "" for what is free.</summary>
        public string productID = "";

        /// <summary>What is free.</summary>
        public GiftPack reward = new();

        /// <summary>A picture of something else that is found there; "" for nothing.</summary>
        public string beside = "";
    }
}
