namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>Something struck, plucked or blown once. Times are in seconds, the pitch in semitones (60 is middle C), the force from 0 to 1.</summary>
readonly record struct Note(float Start, float Length, int Pitch, float Force);
