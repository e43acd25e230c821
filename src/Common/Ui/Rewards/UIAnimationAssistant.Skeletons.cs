namespace Hopreel.Common.Ui.Rewards;

public sealed partial class UIAnimationAssistant
{
    /// <summary>Plays clips one after another. If the skeleton is still playing an earlier sequence, the callbacks of that sequence are dropped.</summary>
    /// <param name="setupPoseflag">Whether to start at once from the rig's original pose, rather than after the clips that still play.</param>
    public static void ShowSkeletalAnimationWithIndex(Skeleton view, IReadOnlyList<SkeletalAnimData> listAnimData, bool setupPoseflag)
    {
        var player = view.Player;
        player.ClearCompletionHandlers();
        player.Completed += clip =>
        {
            foreach (var step in listAnimData)
                if (step.animName == clip)
                    step.callback.Raise();
        };
        if (listAnimData.Count == 0)
            return;
        if (setupPoseflag)
        {
            player.ClearTracks();
            player.ResetPose();
        }
        foreach (var step in listAnimData)
            player.Queue(step.animName, step.loop, step.timeDelta);
    }
}
