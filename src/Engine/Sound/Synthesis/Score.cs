using System.Text.Json;
using System.Text.Json.Serialization;

namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>
/// A piece of music as written in its file: players (instruments), the parts that they play, and the order of the parts. In a part, each player has
/// a line of notes. "chords" lists the chords bar by bar; the lines can then use the chord's tones by number (1, 3, 5, 7). A line
/// that is shorter than its part is repeated. "like" takes over the lines of another part.
/// </summary>
sealed class Score
{
    const string Chords = "chords",
        Like = "like",
        Drum = "x";

    public required float BeatsPerMinute { get; init; }

    /// <summary>Number of beats in a bar.</summary>
    public required int Beats { get; init; }

    /// <summary>Number of steps in a beat.</summary>
    public int Steps { get; init; } = 2;

    /// <summary>The share of a beat that its first half takes: 0.5 is straight, 0.67 a full shuffle.</summary>
    public float Swing { get; init; } = .5f;

    public float Volume { get; init; } = 1;

    /// <summary>Length of the reverb in seconds.</summary>
    public float Room { get; init; } = 1.3f;

    public required Dictionary<string, Player> Players { get; init; }
    public required Dictionary<string, Dictionary<string, Text>> Parts { get; init; }

    /// <summary>The names of the parts in the order in which they are played, separated by spaces.</summary>
    public required string Form { get; init; }

    public sealed class Player
    {
        public required string Instrument { get; init; }
        public float Volume { get; init; } = 1;
        public float Pan { get; init; }
        public float Spread { get; init; }

        /// <summary>How much of the player's sound goes into the reverb, whose length is <see cref="Score.Room"/>.</summary>
        public float Room { get; init; } = .25f;

        /// <summary>The pitch around which chords are played, and at which "x" (a drum stroke) is played.</summary>
        public string Near { get; init; } = "C4";

        /// <summary>Whether the tones of a chord are arranged above its root, so that a broken chord rises evenly.</summary>
        public bool OnRoot { get; init; }

        /// <summary>The largest number of seconds by which notes are early or late at random, as when a person plays.</summary>
        public float Looseness { get; init; } = .006f;

        /// <summary>Seconds by which a tone of a chord starts later than one that is four semitones lower.</summary>
        public float Strum { get; init; }
    }

    /// <summary>A text. In the file it may be an array of several lines.</summary>
    [JsonConverter(typeof(TextConverter))]
    public sealed record Text(string Value);

    public Piece ToPiece(Func<string, Instrument> instruments)
    {
        int barSteps = Beats * Steps,
            at = 0;
        var notes = Players.ToDictionary(player => player.Key, _ => new List<Note>());
        var chance = new Random(1);
        foreach (string name in Form.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var part = Part(name);
            var chords = part.TryGetValue(Chords, out string? symbols) ? ReadChords(symbols) : [];
            var lines = part.Where(line => line.Key != Chords)
                .ToDictionary(line => line.Key, line => LocateErrors(name, line.Key, () => Notation.Read(line.Value, barSteps)));
            int steps = Math.Max(chords.Count * barSteps, lines.Count == 0 ? 0 : lines.Values.Max(line => line.Steps));
            foreach (var (player, line) in lines)
            {
                if (!notes.TryGetValue(player, out var played))
                    throw new FormatException($"part {name}: there is no player \"{player}\"");
                LocateErrors(name, player, () =>
                {
                    for (int from = 0; from < steps && line.Steps > 0; from += line.Steps)
                        foreach (var tone in line.Tones)
                            if (from + tone.Start < steps)
                                played.Add(Perform(tone, from, at, steps, chords, Players[player], chance));
                    return 0;
                });
            }
            at += steps;
        }
        return new(Time(at), Loops: true, Volume, Room, [.. Players.Select(player => ToTrack(player.Value, notes[player.Key]))]);

        Track ToTrack(Player player, List<Note> played) => new(instruments(player.Instrument), player.Volume, player.Pan, player.Spread, player.Room, played);
    }

    Note Perform(WrittenTone tone, int from, int partStart, int partSteps, List<Chord[]> chords, Player player, Random chance)
    {
        float inPart = from + tone.Start,
            start = Time(partStart + inPart),
            end = Time(partStart + Math.Min(inPart + tone.Length, partSteps));
        int near = Pitch.Parse(player.Near),
            pitch;
        if (tone.Name == Drum)
            pitch = near;
        else if (tone.Name[0] is >= 'A' and <= 'G')
            pitch = Pitch.Parse(tone.Name);
        else
        {
            if (chords.Count == 0)
                throw new FormatException($"\"{tone.Name}\" needs chords");
            float bar = inPart / (Beats * Steps);
            var inBar = chords[(int)bar % chords.Count];
            pitch = inBar[(int)((bar - (int)bar) * inBar.Length + .001f)].GetPitch(tone.Name, near, player.OnRoot);
        }
        // The first beat of a bar is slightly stronger, and the force of all notes varies a little.
        float force = tone.Force + (inPart % (Beats * Steps) < .01f ? .05f : 0) + (chance.NextSingle() - .5f) * .1f;
        float late = (chance.NextSingle() + chance.NextSingle() - 1) * player.Looseness + player.Strum * Math.Max(0, (pitch - near) / 4f + 1);
        return new(Math.Max(0, start + late), end - start, pitch, Math.Clamp(force, .1f, 1));
    }

    // Returns the time of a step in seconds. With swing, the first half of each beat is longer than the second.
    float Time(float step)
    {
        float beat = step / Steps,
            whole = MathF.Floor(beat),
            rest = beat - whole;
        return (whole + (rest < .5f ? rest * 2 * Swing : Swing + (rest - .5f) * 2 * (1 - Swing))) * 60 / BeatsPerMinute;
    }

    Dictionary<string, string> Part(string name)
    {
        if (!Parts.TryGetValue(name, out var part))
            throw new FormatException($"there is no part \"{name}\"");
        var lines = part.TryGetValue(Like, out var other) ? Part(other.Value) : [];
        foreach (var (player, text) in part)
            if (player != Like)
                lines[player] = text.Value;
        return lines;
    }

    static List<Chord[]> ReadChords(string symbols)
    {
        string[] bars = symbols.Split('|', StringSplitOptions.RemoveEmptyEntries);
        return [.. bars.Select(bar => bar.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Chord.Parse).ToArray())];
    }

    static T LocateErrors<T>(string part, string player, Func<T> read)
    {
        try
        {
            return read();
        }
        catch (FormatException e)
        {
            throw new FormatException($"part {part}, {player}: {e.Message}");
        }
    }

    sealed class TextConverter : JsonConverter<Text>
    {
        public override Text Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            new(reader.TokenType == JsonTokenType.String ? reader.GetString()! : string.Join(" ", JsonSerializer.Deserialize<string[]>(ref reader, options)!));

        public override void Write(Utf8JsonWriter writer, Text value, JsonSerializerOptions options) => throw new NotSupportedException();
    }
}
