namespace Hopreel.Common.Core.Settings;

/// <summary>The key that signs requests to the game server: content/settings/SigningSettings.json. The server reads the same file.</summary>
public sealed class SigningSettings
{
    public string signingKey = "";
}
