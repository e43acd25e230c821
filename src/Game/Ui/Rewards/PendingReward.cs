namespace Hopreel.Game.Ui.Rewards;

/// <summary>
/// A reward on its way to the player. It lands in parts, and each part is credited once. What is still in the air when the
/// player leaves or quits lands then, before the game is saved.
/// </summary>
public sealed class PendingReward
{
    static readonly PerRun<List<PendingReward>> inTheAir = new(() => []);

    readonly Action<int> credit;

    public PendingReward(int amount, Action<int> credit)
    {
        (Left, this.credit) = (Math.Max(amount, 0), credit);
        if (!HasLanded) inTheAir.Value.Add(this);
    }

    /// <summary>What has not been credited yet.</summary>
    public int Left { get; private set; }

    public bool HasLanded => Left == 0;

    /// <summary>Credits a part, or what is left of it.</summary>
    public void Land(int part)
    {
        part = Math.Min(part, Left);
        if (part <= 0) return;
        Left -= part;
        if (HasLanded) inTheAir.Value.Remove(this);
        credit(part);
    }

    public void LandAll() => Land(Left);

    /// <summary>Credits everything that is still in the air.</summary>
    public static void Settle()
    {
        foreach (var reward in inTheAir.Value.ToArray()) new Action(reward.LandAll).Raise();
    }
}
