namespace Hopreel.Game.Ads.Acts;

/// <summary>A bear juggles more and more carrots. The rabbit beside him is hungry.</summary>
sealed class JugglingBear : Act
{
    const int Carrots = 6;
    const float PawX = 250, PawY = Floor + 230, Arc = 980, LowArc = 760, CarrotSide = 150, FezY = Floor + 640;

    /// <summary>Seconds from paw to paw, and from bite to bite.</summary>
    const float Throw = .9f, Bite = .42f;

    readonly Skeleton bear = new("bear") { Y = Floor, Scale = 2 };
    readonly RabbitInHat rabbit = new() { X = -390, Y = Floor - 120 };
    readonly List<(Image Carrot, double Thrown)> air = [];

    public JugglingBear()
    {
        bear.Player.Skin = "artist";
        bear.Player.Play("juggle", loop: true);
        rabbit.Idle();
        Add(bear, rabbit);
    }

    protected override IEnumerator<Wait> Play()
    {
        while (air.Count < Carrots)
        {
            air.Add((Add(new KitIcon("icons/carrot", CarrotSide)), App.Clock.Now));
            Sound("spoonSwing");
            yield return Wait.Seconds(2 * Throw / Carrots);
        }
        yield return Wait.Seconds(1);
        while (air.Count > 1)
        {
            var nearest = air.MinBy(flying => flying.Carrot.X);
            air.Remove(nearest);
            Eat(nearest.Carrot);
            yield return Wait.Seconds(Bite);
        }
        yield return Wait.Seconds(.5f);

        var last = air[0].Carrot;
        air.Clear();
        last.MoveTo(0, FezY, .4f).Ease(Ease.InQuad);
        yield return Wait.Seconds(.4f);
        Sound("woodenSpoonHit");
        last.MoveYTo(FezY + 160, .2f);
        yield return Wait.Seconds(.2f);
        Eat(last);
        bear.Player.Play("wave");
        yield return Wait.Seconds(.3f);
        Applaud();
    }

    // Across from paw to paw, and back again.
    protected override void OnUpdate()
    {
        foreach (var (carrot, thrown) in air)
        {
            float time = (float)(App.Clock.Now - thrown), way = time / Throw % 2, part = way % 1;
            carrot.Position = new(PawX * (2 * part - 1) * (way < 1 ? 1 : -1), PawY + (way < 1 ? Arc : LowArc) * 4 * part * (1 - part));
            carrot.Rotation = time * 400;
        }
    }

    void Eat(Image carrot)
    {
        rabbit.Act("hatjump1");
        carrot.MoveTo(rabbit.X, rabbit.Y + 230, .25f).Ease(Ease.InQuad);
        carrot.ScaleTo(.3f, .25f).OnComplete(() =>
        {
            carrot.Destroy();
            Sound("rabbitClick");
        });
    }
}
