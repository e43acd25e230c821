using Hopreel.Common.Gifts;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The gifts of one step, on one side of the pass. A tap takes them or, if that is not possible, shows what they are.</summary>
sealed class VintoPassRewardItem : Button
{
    public const float CellWidth = 322;

    const float CellHeight = 172,
        GiftSide = 108,
        GiftY = 14,
        Aside = 80,
        TakeWidth = 164,
        TakeY = 8,
        MarkSide = 62;
    const float TakenOpacity = .5f,
        MoveSeconds = .25f,
        GiftGap = 1.1f;

    /// <summary>The maximum number of pictures that fly to the player for one kind of gift, however large its amount is.</summary>
    const int MaxFlyingPieces = 6;

    readonly PassTrack track;
    readonly int step;
    readonly PackIcon gift;
    readonly KitIcon mark = new("icons/tick", MarkSide)
    {
        Anchor = Anchor.TopRight,
        X = -22,
        Y = -20,
        Active = false,
    };
    KitSmallButton? take;

    public VintoPassRewardItem(PassTrack track, int step)
        : base(track == PassTrack.Free ? "kit/row" : "kit/row-own")
    {
        (this.track, this.step) = (track, step);
        (Name, Width, Height) = ($"{track} {step + 1}", CellWidth, CellHeight);
        Add(gift = new PackIcon(VintoPassPresetSettings.Current.steps[step][track], GiftSide) { Y = GiftY, ExtraText = HowToGet });
        Add(mark);
        Clicked += Take;
    }

    static VintoPassController Pass => VintoPassController.Instance;

    /// <summary>World position of the tick or the padlock.</summary>
    public Vector2 MarkPosition => mark.WorldPosition;

    /// <param name="isReached">Whether the player has seen that the step is completed.</param>
    /// <param name="isLocked">Whether this side is locked for the player.</param>
    public void Show(bool isReached, bool isLocked)
    {
        bool isTaken = Pass.IsClaimed(track, step),
            waits = isReached && !isLocked && Pass.CanClaim(track, step);
        if (waits && take == null)
        {
            take = new KitSmallButton(ButtonColour.Green, "Pass.Take", TakeWidth)
            {
                X = Aside,
                Y = TakeY,
                WhenClicked = Take,
            };
            Add(take).ScaleFrom(0, MoveSeconds).Ease(Ease.OutBack);
            gift.MoveXTo(-Aside, MoveSeconds).Ease(Ease.OutBack);
        }
        else if (!waits && take != null)
        {
            take.Destroy();
            take = null;
            gift.KillTweens();
            gift.MoveXTo(0, MoveSeconds).Ease(Ease.OutBack);
        }
        // While the gifts can be taken, the whole cell reacts to taps, not only the picture.
        Touchable = waits;
        gift.Touchable = !waits;
        gift.Opacity = isTaken ? TakenOpacity : 1;
        mark.Active = isTaken || isLocked;
        if (mark.Active)
            mark.Picture = App.Art.Get(isTaken ? "icons/tick" : "icons/lock");
    }

    string HowToGet() =>
        Pass.IsClaimed(track, step) ? "" : Language.Get(track == PassTrack.Pay && !Pass.IsPayedThisMonth ? "Pass.Gift.Golden" : "Pass.Gift", step + 1);

    // Gives the player the gifts, and lets them fly to the player's counters in the same frame.
    void Take()
    {
        var rewards = Pass.Claim(track, step);
        if (rewards.Count == 0)
            return;
        var from = gift.WorldPosition - new Vector2(GiftGap * (rewards.Count - 1) / 2, 0);
        for (int i = 0; i < rewards.Count; i++)
            UIAnimationAssistant.main.Fly(rewards[i], from + new Vector2(GiftGap * i, 0), maxPieces: MaxFlyingPieces);
        AudioManager.PlayUISound("getsinglereward");
        mark.ScaleFrom(2, MoveSeconds).Ease(Ease.OutBack);
    }
}
