namespace Hopreel.Game.Social.Mail;

/// <summary>The pigeon with a cap and a bag that brings the player's letters. Its picture shows it facing left.</summary>
sealed class Postman : Image
{
    const float HopTime = .16f,
        HopHeight = 26,
        WingUp = 62,
        FlapTime = .09f,
        NearScale = 1.8f;

    readonly Image wing = new("mail/pigeon-wing")
    {
        Pivot = new(.9f, .7f),
        X = 6,
        Y = -6,
        ScaleX = -1,
    };

    public Postman()
        : base("mail/pigeon") => Add(wing);

    public void Hop()
    {
        this.KillTweens("hop", complete: true);
        float ground = Y;
        this.MoveYTo(ground + HopHeight, HopTime).Ease(Ease.OutQuad).Loop(2, backAndForth: true).Id("hop");
        wing.KillTweens(complete: true);
        wing.RotateTo(WingUp, HopTime).Loop(2, backAndForth: true);
    }

    /// <summary>Flies to the middle of the screen, as if towards the player, and disappears.</summary>
    public void Deliver(float seconds, Action arrived)
    {
        ScaleX = -ScaleX;
        this.ScaleTo(-NearScale, NearScale, seconds).Ease(Ease.InQuad);
        wing.RotateTo(WingUp, FlapTime).Loop(backAndForth: true);
        this.WorldMoveXTo(0, seconds).Ease(Ease.InOutQuad);
        this.WorldMoveYTo(0, seconds)
            .Ease(Ease.InQuad)
            .OnComplete(() =>
            {
                Destroy();
                arrived();
            });
    }
}
