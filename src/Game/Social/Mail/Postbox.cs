namespace Hopreel.Game.Social.Mail;

/// <summary>
/// The letterbox on the map. While messages wait for the player, its flag is up and a letter looks out. The postman sits on top and reacts to taps.
/// </summary>
class Postbox : Button
{
    const float FlagTime = .35f,
        FlagDown = -164;

    readonly Image flag = new("mail/flag")
    {
        Pivot = new(.5f, .06f),
        X = 96,
        Y = 6,
        Rotation = FlagDown,
    };
    readonly Image letter = new("mail/letter-in-slot") { Anchor = Anchor.Fill, Active = false };
    bool hasPost;

    public Postbox()
        : base("mail/letterbox")
    {
        (Name, Silent) = ("Postbox", true);
        Insert(0, flag);
        Add(letter, Postman);
        Clicked += HopAndChirp;
        Postman.AddComponent(new RandomTimer(3, 8, Postman.Hop));
    }

    public bool HasPost
    {
        get => hasPost;
        set
        {
            if (hasPost == value)
                return;
            hasPost = letter.Active = value;
            flag.KillTweens();
            flag.RotateTo(value ? 0 : FlagDown, FlagTime).Ease(Ease.OutBack);
        }
    }

    protected Postman Postman { get; } =
        new()
        {
            Pivot = new(.5f, 0),
            X = -30,
            Y = 92,
        };

    /// <summary>Lets the postman hop and chirp.</summary>
    public void HopAndChirp()
    {
        Postman.Hop();
        AudioManager.PlayUISound("chirp");
    }
}
