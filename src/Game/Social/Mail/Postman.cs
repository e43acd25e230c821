namespace Hopreel.Game.Social.Mail;

/// <summary>The pigeon who brings the fair's post, in his cap and with his bag. He looks to the left.</summary>
sealed class Postman : Image
{
    const float HopTime = .16f, HopHeight = 26, WingUp = 62, FlapTime = .09f;

    readonly Image wing = new("mail/pigeon-wing") { Pivot = new(.9f, .7f), X = 6, Y = -6, ScaleX = -1 };

    public Postman() : base("mail/pigeon") => Add(wing);

    public void Hop()
    {
        this.KillTweens("hop", complete: true);
        float ground = Y;
        this.MoveYTo(ground + HopHeight, HopTime).Ease(Ease.OutQuad).Loop(2, backAndForth: true).Id("hop");
        wing.KillTweens(complete: true);
        wing.RotateTo(WingUp, HopTime).Loop(2, backAndForth: true);
    }

    /// <summary>Flies there from the edge of the screen, and is gone.</summary>
    public void Deliver(Vector2 place, float seconds, Action arrived)
    {
        var edge = new Vector2(App.Screen.VisibleSize.X / 2 + Width, 0) / UnitsPerWorldUnit;
        WorldPosition = edge;
        wing.RotateTo(WingUp, FlapTime).Loop(backAndForth: true);
        this.WorldMoveXTo(place.X, seconds).Ease(Ease.OutQuad);
        this.WorldMoveYTo(place.Y, seconds).Ease(Ease.InOutQuad).OnComplete(() =>
        {
            Destroy();
            arrived();
        });
    }
}
