namespace Hopreel.Game.Social.Mail;

/// <summary>The fair's letterbox. Its flag is up while something waits, and on it sits the postman, who likes to be tapped.</summary>
sealed class Postbox : Button
{
    const float FlagTime = .35f, HopTime = .16f, HopHeight = 26, WingUp = 62, FlagDown = -164;

    readonly Image flag = new("mail/flag") { Pivot = new(.5f, .06f), X = 96, Y = 6, Rotation = FlagDown };
    readonly Image pigeon = new("mail/pigeon") { Pivot = new(.5f, 0), X = -30, Y = 92 };
    readonly Image wing = new("mail/pigeon-wing") { Pivot = new(.9f, .7f), X = 12, Y = 66 };
    bool hasPost;

    public Postbox() : base("mail/letterbox")
    {
        (Name, Silent) = ("Postbox", true);
        pigeon.Add(wing);
        Insert(0, flag);
        Add(pigeon);
        Clicked += Ring;
        pigeon.AddComponent(new NowAndThen(3, 8, Hop));
    }

    public bool HasPost
    {
        set
        {
            if (hasPost == value) return;
            hasPost = value;
            flag.KillTweens();
            flag.RotateTo(value ? 0 : FlagDown, FlagTime).Ease(Ease.OutBack);
        }
    }

    /// <summary>The postman has seen it.</summary>
    public void Ring()
    {
        Hop();
        AudioManager.PlayUISound("chirp");
    }

    void Hop()
    {
        pigeon.KillTweens();
        wing.KillTweens();
        pigeon.Y = 92;
        new Sequence(pigeon).Append(pigeon.MoveYTo(92 + HopHeight, HopTime).Ease(Ease.OutQuad)).Append(pigeon.MoveYTo(92, HopTime).Ease(Ease.InQuad));
        new Sequence(wing).Append(wing.RotateTo(-WingUp, HopTime)).Append(wing.RotateTo(0, HopTime));
    }
}
