namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>A short sound as it is written in a file: a few instruments, each with some notes.</summary>
sealed class Recipe
{
    // Of the time in which something dies away, the last part cannot be heard.
    const float Audible = .5f;

    public float Volume { get; init; } = 1;

    /// <summary>Seconds that the room around it rings.</summary>
    public float Room { get; init; } = .7f;

    /// <summary>Where this is missing, it lasts until all is still.</summary>
    public float? Seconds { get; init; }

    public bool Loops { get; init; }

    public Manner Manner { get; init; }

    public required Phrase[] Play { get; init; }

    public sealed class Phrase
    {
        /// <summary>By file name; or it is made up on the spot of <see cref="Layers"/>.</summary>
        public string? Instrument { get; init; }

        public Layer[]? Layers { get; init; }

        /// <summary>With / between them, several wordings: one for each take.</summary>
        public string Notes { get; init; } = "C4";

        /// <summary>Seconds from one word of the notes to the next.</summary>
        public float Step { get; init; } = .1f;

        /// <summary>Seconds before it begins.</summary>
        public float At { get; init; }

        public float Volume { get; init; } = 1;
        public float Pan { get; init; }
        public float Spread { get; init; }
        public float Room { get; init; } = .15f;

        public Line ToLine(Instrument instrument, string notes) => new(instrument, Volume, Pan, Spread, Room,
            [.. Notation.Read(notes, 0).Tones.Select(tone => new Note(At + tone.Start * Step, tone.Length * Step, Pitch.Parse(tone.Name), tone.Force))]);
    }

    /// <summary>The same sound worded anew, so that it does not tire. All take the same time.</summary>
    public Piece[] ToTakes(Func<string, Instrument> instruments)
    {
        var players = Play.Select(phrase => phrase.Layers is { } layers
            ? new Instrument { Layers = layers }
            : instruments(phrase.Instrument ?? throw new FormatException("a phrase has neither instrument nor layers"))).ToArray();
        var wordings = Play.Select(phrase => phrase.Notes.Split('/')).ToArray();
        var takes = Enumerable.Range(0, wordings.Max(wording => wording.Length))
            .Select(take => Play.Select((phrase, i) => phrase.ToLine(players[i], wordings[i][take % wordings[i].Length])).ToArray()).ToArray();
        float still = takes.Max(lines => lines.Max(line => line.Notes.Max(note =>
            note.Start + note.Length + Audible * Math.Max(line.Instrument.Sounding(note.Pitch, note.Length) - note.Length, line.Room > 0 ? Room : 0))));
        return [.. takes.Select(lines => new Piece(Seconds ?? still, Loops, Volume, Room, lines) { Manner = Manner })];
    }
}
