namespace Hopreel.Common.Core.State;

/// <summary>What the player agrees to before he comes in. Until then nothing of him is reported.</summary>
public static class Terms
{
    const string AcceptedKey = "agreePrivacyPolicy";

    public static bool AreAccepted => Preferences.GetInt(AcceptedKey) == 1;

    public static void Accept() => Preferences.SetInt(AcceptedKey, 1);
}
