namespace Hopreel.Game.Ads;

/// <summary>How often acts may come, for each placement: content/settings/AdvertisementSettings.json.</summary>
public sealed class AdvertisementSettings
{
    public Dictionary<PlayType, Placement> placements = [];

    /// <summary>No act can be had, to try what the game says then.</summary>
    public bool actsFail;

    public sealed class Placement
    {
        public int time, watchLimitsEachDay, daysFromRegistraton, levelUnlock;
        public bool iAPUserCanWatch;
    }
}
