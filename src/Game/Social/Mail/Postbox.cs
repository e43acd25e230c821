namespace Hopreel.Game.Social.Mail;

/// <summary>The fair's letterbox. Its flag is up while something waits, and on it sits the postman, who likes to be tapped.</summary>
sealed class Postbox : Button
{
    const float FlagTime = .35f, FlagDown = -164;

    readonly Image flag = new("mail/flag") { Pivot = new(.5f, .06f), X = 96, Y = 6, Rotation = FlagDown };
    readonly Postman postman = new() { Pivot = new(.5f, 0), X = -30, Y = 92 };
    bool hasPost;

    public Postbox() : base("mail/letterbox")
    {
        (Name, Silent) = ("Postbox", true);
        Insert(0, flag);
        Add(postman);
        Clicked += Ring;
        postman.AddComponent(new NowAndThen(3, 8, postman.Hop));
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
        postman.Hop();
        AudioManager.PlayUISound("chirp");
    }
}
