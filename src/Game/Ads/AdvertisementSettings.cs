namespace Hopreel.Game.Ads;

/// <summary>How often acts (short shows in place of ads) may be shown in each placement: content/settings/AdvertisementSettings.json.</summary>
public sealed class AdvertisementSettings
{
    public Dictionary<PlayType, Placement> placements = [];

    /// <summary>For testing: no act can be shown, so the game shows its error message.</summary>
    public bool actsFail;

    public sealed class Placement
    {
        /// <summary>
        /// Seconds that must pass between two acts in this placement. An act that starts by itself must also wait that long after acts in other placements and
        /// after the start of the game.
        /// </summary>
        public int time;

        /// <summary>How many acts may be shown per day.</summary>
        public int watchLimitsEachDay;

        /// <summary>How many days after the player's first start the first act may be shown.</summary>
        public int daysFromRegistraton;

        /// <summary>The lowest level at which acts may be shown.</summary>
        public int levelUnlock;

        public bool iAPUserCanWatch;
    }
}
