namespace Hopreel.Game.Ads;

/// <summary>How often acts may be shown in each placement: content/settings/AdvertisementSettings.json.</summary>
public sealed class AdvertisementSettings
{
    public Dictionary<PlayType, Placement> placements = [];

    /// <summary>For testing: no act can be shown, so the game shows its error message.</summary>
    public bool actsFail;

    public sealed class Placement
    {
        /// <summary><c>time</c> is the pause between two acts, in seconds.</summary>
        public int time,
            watchLimitsEachDay,
            daysFromRegistraton,
            levelUnlock;
        public bool iAPUserCanWatch;
    }
}
