namespace Hopreel.Common.Ui.Map;

/// <summary>
/// The small slot machine in the window of the booth on the map. It spins by itself now and then, and often wins, to invite the player to play.
/// </summary>
sealed class BoothReels : SceneObject
{
    const int Turns = 9;
    const float Gap = 106,
        WindowWidth = 90,
        WindowHeight = 124,
        Step = 118,
        SymbolSide = 90;

    const float MinPauseSeconds = 5,
        MaxPauseSeconds = 9;

    /// <summary>Seconds that the first reel spins.</summary>
    const float SpinSeconds = 1.1f;

    /// <summary>Seconds that each reel spins longer than the one before it.</summary>
    const float MoreSeconds = .35f;

    const float WinChance = .45f;

    static readonly string[] symbols = ["gold", "raid", "star", "bag", "energy", "attack"];

    readonly Reel[] reels = [new(0), new(1), new(2)];

    public BoothReels()
        : base("Reels")
    {
        foreach (var reel in reels)
            Add(reel);
        AddComponent(new RandomTimer(MinPauseSeconds, MaxPauseSeconds, Spin));
    }

    /// <summary>Raised when a winning spin has ended.</summary>
    public event Action? Won;

    void Spin()
    {
        int lucky = App.Random.Value < WinChance ? App.Random.Range(0, symbols.Length) : -1;
        foreach (var reel in reels)
            reel.Spin(lucky >= 0 ? lucky : App.Random.Range(0, symbols.Length));
        reels[^1].Stopped = lucky >= 0 ? () => Won.Raise() : null;
    }

    sealed class Reel : SceneObject
    {
        readonly Image lower = new() { Width = SymbolSide, Height = SymbolSide },
            upper = new() { Width = SymbolSide, Height = SymbolSide };
        readonly int[] strip = new int[Turns + 2];
        readonly float seconds;
        float age;

        public Reel(int number)
        {
            (X, Width, Height, ClipRadius) = ((number - 1) * Gap, WindowWidth, WindowHeight, 12);
            seconds = age = SpinSeconds + number * MoreSeconds;
            strip[Turns] = number;
            Add(lower, upper);
            Show();
        }

        public Action? Stopped { private get; set; }

        public void Spin(int end)
        {
            strip[0] = strip[Turns];
            for (int i = 1; i < strip.Length; i++)
                strip[i] = App.Random.Range(0, symbols.Length);
            strip[Turns] = end;
            age = 0;
        }

        protected override void OnUpdate()
        {
            if (age >= seconds)
                return;
            age = Math.Min(age + App.Clock.Delta, seconds);
            Show();
            if (age >= seconds)
                Stopped?.Invoke();
        }

        void Show()
        {
            // The reel first moves back a little, then runs, and ends with a small overshoot.
            float place = Turns * Ease.InOutBack.At(age / seconds);
            int low = Math.Clamp((int)MathF.Floor(place), 0, Turns);
            Put(lower, low, place);
            Put(upper, low + 1, place);
        }

        void Put(Image image, int at, float place)
        {
            image.Picture = App.Art.Get($"symbols/{symbols[strip[at]]}");
            image.Y = (at - place) * Step;
        }
    }
}
