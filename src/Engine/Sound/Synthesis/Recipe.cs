namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>A short sound as written in its file: a few instruments, each with some notes. content/sounds/README.md describes the format.</summary>
sealed class Recipe
{
    // The share of a fade-out that can be heard. The rest is too quiet.
    const float Audible = .5f;

    public float Volume { get; init; } = 1;

    /// <summary>Length of the reverb in seconds.</summary>
    public float Room { get; init; } = .7f;

    /// <summary>Length of the sound in seconds. Null: until no note can be heard any more.</summary>
    public float? Seconds { get; init; }

    public bool Loops { get; init; }

    public Manner Manner { get; init; }

    public required Phrase[] Play { get; init; }

    public sealed class Phrase
    {
        /// <summary>File name of the instrument. Null: the instrument is made of <see cref="Layers"/>.</summary>
        public string? Instrument { get; init; }

        public Layer[]? Layers { get; init; }

        /// <summary>The notes; <see cref="Notation"/> describes them. Several versions, separated by a slash, make several takes.</summary>
        public string Notes { get; init; } = "C4";

        /// <summary>Seconds that each word of the notes takes.</summary>
        public float Step { get; init; } = .1f;

        /// <summary>Seconds before the first note.</summary>
        public float At { get; init; }

        public float Volume { get; init; } = 1;
        public float Pan { get; init; }
        public float Spread { get; init; }

        /// <summary>How much of the phrase goes into the reverb, whose length is <see cref="Recipe.Room"/>.</summary>
        public float Room { get; init; } = .15f;

        public Track ToTrack(Instrument instrument, string notes)
        {
            var tones = Notation.Read(notes, 0).Tones;
            var played = tones.Select(tone => new Note(At + tone.Start * Step, tone.Length * Step, Pitch.Parse(tone.Name), tone.Force));
            return new(instrument, Volume, Pan, Spread, Room, [.. played]);
        }
    }

    /// <summary>Makes the takes of the sound: variants of the same length, which are played in turn so that the sound does not become tiring.</summary>
    public Piece[] ToTakes(Func<string, Instrument> instruments)
    {
        var players = Play.Select(InstrumentOf).ToArray();
        var versions = Play.Select(phrase => phrase.Notes.Split('/')).ToArray();
        var takes = Enumerable
            .Range(0, versions.Max(version => version.Length))
            .Select(take => Play.Select((phrase, i) => phrase.ToTrack(players[i], versions[i][take % versions[i].Length])).ToArray())
            .ToArray();
        float seconds = Seconds ?? takes.Max(tracks => tracks.Max(track => track.Notes.Max(note => EndOf(note, track))));
        return [.. takes.Select(tracks => new Piece(seconds, Loops, Volume, Room, tracks) { Manner = Manner })];

        Instrument InstrumentOf(Phrase phrase)
        {
            if (phrase.Layers is { } layers)
                return new Instrument { Layers = layers };
            return instruments(phrase.Instrument ?? throw new FormatException("a phrase has neither instrument nor layers"));
        }

        float EndOf(Note note, Track track)
        {
            float fadeOut = track.Instrument.AudibleSeconds(note.Pitch, note.Length) - note.Length,
                reverb = track.ReverbSend > 0 ? Room : 0;
            return note.Start + note.Length + Audible * Math.Max(fadeOut, reverb);
        }
    }
}
