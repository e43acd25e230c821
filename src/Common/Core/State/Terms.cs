namespace Hopreel.Common.Core.State;

/// <summary>Remembers whether the player has accepted the terms of use. Until then, the game reports nothing about the player.</summary>
public static class Terms
{
    const string AcceptedKey = "agreePrivacyPolicy";

    public static bool AreAccepted => Preferences.GetInt(AcceptedKey) == 1;

    public static void Accept() => Preferences.SetInt(AcceptedKey, 1);
}
