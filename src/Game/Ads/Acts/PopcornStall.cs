/*
 * Runs as a timed script: the constructor places the stall and an idling rabbit, and Play then
 * starts movements without waiting for them, so the waits between its steps set the rhythm. Serve
 * throws single pieces to the rabbit, while Pour drops the pieces of the final heap, row by row
 * from the bottom up. Both return at once and leave their pieces moving.
 */
namespace Hopreel.Game.Ads.Acts;

/// <summary>A rabbit asks for one popcorn, then for two, then for more. The stall fills the whole stage with popcorn.</summary>
sealed class PopcornStall : Act
{
    const int Columns = 17,
        Rows = 9;
    const float Gap = 92,
        RowHeight = 78,
        Side = 150,
        Bottom = Floor - 424,
        Window = 560,
        Top = 800;

    readonly Image stall = new("world/popcorn-stand")
    {
        X = 170,
        Y = Floor,
        Pivot = new(.5f, .06f),
        Scale = 2.3f,
    };
    readonly RabbitInHat rabbit = new()
    {
        X = -330,
        Y = Floor - 60,
        Scale = 1.2f,
    };

    public PopcornStall()
    {
        rabbit.StartIdling();
        Add(stall, rabbit);
    }

    protected override IEnumerator<Wait> Play()
    {
        for (int wish = 1; wish <= 2; wish++)
        {
            yield return Wait.Seconds(.4f);
            rabbit.PlayOnce("hatjump1");
            yield return Wait.Seconds(.3f);
            Bump();
            // A piece flies for .5 s but the next one leaves after .25 s, so on the second wish
            // two are in the air at once.
            for (int i = 0; i < wish; i++)
            {
                Serve();
                yield return Wait.Seconds(.25f);
            }
        }
        yield return Wait.Seconds(.3f);
        rabbit.PlayOnce("hatjump3");
        yield return Wait.Seconds(.8f);
        Bump();
        yield return Wait.Seconds(.4f);

        // The stall swells up before it bursts with popcorn.
        stall.ScaleTo(2.5f, 2.1f, .5f);
        yield return Wait.Seconds(.5f);
        stall.ScaleTo(2.3f, .6f).Ease(Ease.OutElastic);
        Sound("balloonBurst");
        for (int row = 0; row < Rows; row++)
        {
            var burst = Add(Sparkle.Popcorn());
            (burst.X, burst.Y, burst.Scale) = (stall.X, Floor + Top, 2.2f);
            if (row % 3 == 0)
                Sound("popcorn");
            for (int column = 0; column < Columns; column++)
                Pour(column, row);
            yield return Wait.Seconds(.17f);
        }
        yield return Wait.Seconds(.6f);
        // The top row of the heap lies around Floor + 200 (-424 + 8 * 78), so the rabbit, rising
        // from Floor - 60 to Floor + 270, ends above it.
        rabbit.MoveYTo(rabbit.Y + 330, .4f).Ease(Ease.OutBack);
        rabbit.PlayOnce("hatjump2");
        Applaud();
    }

    void Bump()
    {
        stall.Shake(14, .35f);
        Sound("spoonKnock");
    }

    // Throws one popcorn in a high arc into the rabbit's mouth.
    void Serve()
    {
        var popcorn = Add(new KitIcon("world/popcorn", 90) { X = stall.X, Y = Floor + Window });
        Sound("bubble");
        popcorn.RotateTo(500, .5f);
        var mouth = rabbit.WorldPosition + new Vector2(0, 2.6f);
        popcorn
            .CurveTo([(popcorn.WorldPosition + mouth) / 2 + new Vector2(0, 5), mouth], .5f)
            .OnComplete(() =>
            {
                popcorn.Destroy();
                Sound("rabbitClick");
            });
    }

    /// <summary>
    /// Centres the columns on X = 0: column 0 gives -8 * 92 = -736 and column 16 gives 736, each
    /// shifted by up to 30. The random delay of up to .35 s is longer than the .17 s between rows,
    /// so the falling rows overlap.
    /// </summary>
    void Pour(int column, int row)
    {
        var popcorn = Add(
            new KitIcon("world/popcorn", Side)
            {
                X = (column - (Columns - 1) / 2f) * Gap + App.Random.Range(-30, 30f),
                Y = 1300,
                Rotation = App.Random.Range(0, 360f),
            }
        );
        popcorn.MoveYTo(Bottom + row * RowHeight + App.Random.Range(-15, 15f), .6f).Ease(Ease.InQuad).Delay(App.Random.Range(0, .35f));
    }
}
