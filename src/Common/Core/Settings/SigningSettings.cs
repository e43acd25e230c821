namespace Hopreel.Common.Core.Settings;

/// <summary>What requests to the game server are signed with: content/settings/SigningSettings.json, which the server reads too.</summary>
public sealed class SigningSettings
{
    public string signingKey = "";
}
