/*
 * Builds a screen from the layer list in settings/MachineLayers.json and keeps it moving. The
 * constructor adds the layers in file order and picks out bulbs, reels and the spin button by
 * picture name. A click on the button calls Pay, which starts one routine per coin; each landing
 * coin raises owned, and OnUpdate lets the displayed number catch up. The sparks share one endless
 * routine begun in OnStart, while reels and button move themselves in their own OnUpdate.
 */
using System.Text.Json;
using Hopreel.Engine.Input;
using SkiaSharp;

namespace Hopreel.Desktop;

/// <summary>The slot machine as a toy: its reels drift, and a press on the button pays coins. A test-bed for the engine.</summary>
sealed class DemoScene : SceneObject
{
    const float SymbolPitch = 220;

    static readonly string[] symbols = ["gold", "bag", "star", "raid", "attack", "energy", "defense"];

    static readonly TextStyle title = new(104)
    {
        Colour = new(0xff, 0xf1, 0xa6), FootColour = new(0xff, 0xa5, 0x1e), Outline = 11, Shadow = 6,
    };

    readonly List<Image> bulbs = [];
    readonly AudioSource sound = new(App.Mixer);
    readonly SceneObject sparks = new("Sparks");
    readonly Label coins = new("", new TextStyle(46) { Outline = 5 }) { X = 22, Y = 3 };
    readonly SceneObject purse;
    /// <summary>
    /// Trails behind owned, with a fraction, so that the counter runs up instead of jumping. Both
    /// start equal, so it stands still until the first coin lands.
    /// </summary>
    double shown = 12450;
    int owned = 12450;

    public DemoScene()
    {
        Anchor = Anchor.Fill;
        Add(new Image("machine/backdrop"));
        var file = File.ReadAllText(Path.Combine(App.Current.Settings.ContentFolder, "settings", "MachineLayers.json"));
        // The web defaults match property names whatever their case. A missing file or malformed
        // JSON throws here, and the scene is not created.
        foreach (var layer in JsonSerializer.Deserialize<Layer[]>(file, new JsonSerializerOptions(JsonSerializerDefaults.Web) { ReadCommentHandling = JsonCommentHandling.Skip })!)
        {
            var image = new Image(layer.Name) { X = layer.X, Y = layer.Y };
            if (layer.Name == "machine/spin-idle") image = new SpinButton(Pay) { X = layer.X, Y = layer.Y };
            Add(image);
            if (layer.Name == "machine/bulb-off") bulbs.Add(image);
            // Outer reels drift faster: 40 units a second at X = 0, but 60 at X = 200 or -200.
            if (layer.Name == "machine/reel") image.Add(new Reel(40 + Math.Abs(layer.X) / 10));
        }
        Add(new Label("HOPREEL", title) { Y = 533 });
        Add(new Label("WIN 500", title with { Size = 62, Outline = 6 }) { Y = -372 });
        Add(purse = new Image("kit/pill-counter") { Anchor = Anchor.Top, Y = -90, Width = 330, Children = [new Image("icons/coins") { Anchor = Anchor.Left, Width = 96, Height = 96 }, coins] });
        Add(sparks);
        App.Keyboard.Back += App.Quit;
    }

    protected override void OnStart() => Run(Sparkle());

    protected override void OnUpdate()
    {
        int beat = (int)(App.Clock.Now * 4);
        // Lights every third bulb, and shifts the pattern by one bulb four times a second: 0, 3, 6
        // at beat 0, then 2, 5, 8 at beat 1.
        for (int i = 0; i < bulbs.Count; i++) bulbs[i].Picture = App.Art.Get((i + beat) % 3 == 0 ? "machine/bulb-on" : "machine/bulb-off");

        // A frame of 1/60 s closes a twelfth of the gap. The limit of 1 keeps a frame longer than
        // .2 s from overshooting.
        shown += (owned - shown) * Math.Min(1, App.Clock.Delta * 5);
        var count = Math.Round(shown).ToString("N0").Replace(',', ' ');
        coins.Text = count;
    }

    void Pay()
    {
        sound.PlayOneShot(App.Sounds.Load("ui_spin_button"));
        // 20 coins of 25 add up to the 500 on the label. The last one starts after .95 s.
        for (int i = 0; i < 20; i++) Run(Fly(i * .05f));
    }

    IEnumerator<Wait> Fly(float delay)
    {
        yield return Wait.Seconds(delay);
        var coin = Add(new Image("symbols/gold") { Scale = .5f });
        Vector2 from = new(0, -600), to = purse.LocalPosition, by = new(App.Random.Range(-700f, 700f), App.Random.Range(-300f, 300f));
        for (float t = 0; t < 1; t += App.Clock.Delta / .9f)
        {
            float eased = t * t * (3 - 2 * t);
            // Nested interpolation gives a quadratic curve from start to purse, bent towards the
            // random point. The easing makes the coin start and land slowly.
            coin.LocalPosition = Vector2.Lerp(Vector2.Lerp(from, by, eased), Vector2.Lerp(by, to, eased), eased);
            coin.ScaleX = .5f * MathF.Cos(t * 12);
            yield return Wait.Frame;
        }
        coin.Destroy();
        owned += 25;
        sound.PlayOneShot(App.Sounds.Load("coinhit"), .5f);
    }

    IEnumerator<Wait> Sparkle()
    {
        for (int i = 0; i < 12; i++) sparks.Add(new Image("kit/spark") { Glow = true, Opacity = 0 });
        while (true)
        {
            for (int i = 0; i < sparks.Children.Count; i++)
            {
                var spark = sparks.Children[i];
                float life = (float)((App.Clock.Now * .7 + i / 12f) % 1);
                // Rotation still holds the previous frame's life times 90, so a smaller life means
                // that a new cycle has begun, such as .01 after 89 degrees. The spark moves while
                // nearly transparent. This test must come before Rotation is set.
                if (life < spark.Rotation / 90) spark.Position = new(App.Random.Range(-440f, 440f), App.Random.Range(420f, 640f));
                spark.Rotation = life * 90;
                spark.Opacity = MathF.Sin(life * MathF.PI);
                spark.Scale = spark.Opacity * .5f;
            }
            yield return Wait.Frame;
        }
    }

    sealed record Layer(string Name, float X, float Y);

    sealed class Reel : SceneObject
    {
        readonly float speed;

        public Reel(float speed)
        {
            this.speed = speed;
            Anchor = Anchor.Fill;
            ClipRadius = 0;
            for (int i = 0; i < 5; i++) Add(new Image("symbols/" + symbols[App.Random.Range(0, symbols.Length)]) { Y = i * SymbolPitch });
        }

        protected override void OnUpdate()
        {
            foreach (var symbol in Children)
            {
                symbol.Y -= speed * App.Clock.Delta;
                // Moves the symbol up by the height of all five, which keeps the spacing even:
                // -441 becomes 659.
                if (symbol.Y < -2 * SymbolPitch) symbol.Y += 5 * SymbolPitch;
            }
        }
    }

    sealed class SpinButton : Image, IPressable
    {
        readonly Action clicked;
        readonly Label label = new("SPIN", title with { Size = 110, FootColour = null, Colour = SKColors.White }) { Y = 30 };
        float speed;
        bool pressed;

        public SpinButton(Action clicked) : base("machine/spin-idle")
        {
            this.clicked = clicked;
            Name = "Spin";
            Touchable = true;
            Add(label);
        }

        protected override void OnUpdate()
        {
            float wanted = pressed ? .93f : 1;
            // A damped spring: 900 pulls towards the wanted scale and 14 brakes. The braking is
            // weak enough that the button swings past its target before it settles.
            speed += ((wanted - Scale) * 900 - speed * 14) * App.Clock.Delta;
            Scale += speed * App.Clock.Delta;
        }

        public void Press(Touch touch) => Show(true);

        public void Release(Touch touch) => Show(false);

        public void Click(Touch touch) => clicked();

        void Show(bool down)
        {
            pressed = down;
            Picture = App.Art.Get(down ? "machine/spin-pressed" : "machine/spin-idle");
            label.Y = down ? 12 : 30;
        }
    }
}
