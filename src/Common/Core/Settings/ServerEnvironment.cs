namespace Hopreel.Common.Core.Settings;

/// <summary>The game server to use: an index into <see cref="GeneralSettings.serverBaseUrls"/>.</summary>
public enum ServerEnvironment
{
    DevelopmentUS,
    Production,
    OfficeLan,
    DevHostA,
    Localhost,
    DevelopmentCN,
    LevelDesignHostA,
    TavLevelDesignHost,
    OfficeLevelTestHost,
    LocalhostLevelTestServer,
    TavLevelTestServer,
}
