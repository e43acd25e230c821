using Hopreel.Game.Core.State;

namespace Hopreel.Game.Slot;

/// <summary>The player as the machine sees him: his carrots, what this spin has won so far, and his level here.</summary>
public sealed class SlotPlayer
{
    /// <summary>Coins won by the running spin: 0 as it starts, the sum as they are given.</summary>
    public event Action<int>? ChangeWinCoinsEvent;

    public event Action<int>? ChangeLevelEvent;
    public event Action<float>? ChangeLevelProgressEvent;

    public int Carrots => GameController.Instance?.getCarrots() ?? 0;

    public int WinCoins { get; private set; }

    public int Level { get; private set; } = 1;

    /// <summary>Towards the next level, from 0 to below 100.</summary>
    public float LevelProgress { get; private set; }

    /// <summary>Gives carrots, or takes them when negative, and saves.</summary>
    public void AddCarrots(int count) => GameController.Instance?.AddRewardCarrots(count, ignoreSave: false);

    public void SetWinCoinsCount(int count)
    {
        if (count == WinCoins) return;
        WinCoins = count;
        ChangeWinCoinsEvent.Raise(count);
    }

    public void AddLevelProgress(float count)
    {
        float progress = Math.Max(0, LevelProgress + count);
        if (progress >= 100)
        {
            Level += (int)progress / 100;
            progress = 0;
            ChangeLevelEvent.Raise(Level);
        }
        if (progress == LevelProgress) return;
        LevelProgress = progress;
        ChangeLevelProgressEvent.Raise(progress);
    }
}
