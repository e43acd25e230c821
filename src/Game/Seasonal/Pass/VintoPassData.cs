namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The season pass.</summary>
public sealed class VintoPassData : BaseData
{
    public bool IsFueShown, IsStartShown, IsEndShown, IsPayedThisMonth;
    public int CurrentVintoPassEndingTime;
    public int LastVintoPassEndingTime;
    public int CoinsCollected;

    // 1 for each step whose reward was taken, on the free and on the paid track.
    public List<int> freeclaim = [.. new int[31]];
    public List<int> payclaim = [.. new int[31]];

    public CurrentPassConfigure PassToday;

    /// <summary>Its tracks and rewards come from the presets, not from the save.</summary>
    public struct CurrentPassConfigure
    {
        public int currentRewardIndex;
        public int currentStepCollected;
        public int currentStepGoal;
    }
}
