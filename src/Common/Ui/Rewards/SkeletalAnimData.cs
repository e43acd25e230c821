namespace Hopreel.Common.Ui.Rewards;

/// <summary>One step of a sequence of clips.</summary>
/// <param name="animName">Name of the clip.</param>
/// <param name="callback">Called each time the clip has reached its end.</param>
/// <param name="loop">Whether the clip repeats. Null to let the character's rig decide.</param>
/// <param name="timeDelta">Seconds to wait after the previous step.</param>
public sealed record SkeletalAnimData(string animName, Action? callback = null, bool? loop = null, float timeDelta = 0);
