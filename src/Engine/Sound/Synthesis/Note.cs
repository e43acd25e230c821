namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>One note to play. Start and length are in seconds, the pitch in semitones (60 is middle C), the force from 0 to 1.</summary>
readonly record struct Note(float Start, float Length, int Pitch, float Force);
