namespace Hopreel.Common.Core.State;

/// <summary>Stores whether the player has accepted the terms of use. Until then, the game reports nothing about them, except to restore a lost save.</summary>
public static class Terms
{
    public const string AcceptedKey = "agreePrivacyPolicy";

    public static bool AreAccepted => Preferences.GetInt(AcceptedKey) == 1;

    public static void Accept() => Preferences.SetInt(AcceptedKey, 1);
}
