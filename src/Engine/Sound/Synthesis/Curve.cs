using System.Text.Json;
using System.Text.Json.Serialization;

namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>
/// A value that may change during a note. In a file it is a single number, or an array of values with the seconds between them:
/// [12, 0.1, 0] goes from 12 to 0 in a tenth of a second and stays there.
/// </summary>
[JsonConverter(typeof(Converter))]
sealed class Curve(params float[] points)
{
    public bool IsFixed => points.Length == 1;

    public float At(float seconds)
    {
        int i = 0;
        for (; i + 2 < points.Length; i += 2)
        {
            float span = points[i + 1];
            if (seconds < span)
                return points[i] + (points[i + 2] - points[i]) * seconds / span;
            seconds -= span;
        }
        return points[i];
    }

    public static implicit operator Curve(float value) => new(value);

    sealed class Converter : JsonConverter<Curve>
    {
        public override Curve Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            if (reader.TokenType == JsonTokenType.Number)
                return reader.GetSingle();
            var points = JsonSerializer.Deserialize<float[]>(ref reader, options)!;
            return points.Length % 2 == 1 ? new(points) : throw new JsonException("a curve needs a value, then pairs of seconds and a value");
        }

        public override void Write(Utf8JsonWriter writer, Curve value, JsonSerializerOptions options) => throw new NotSupportedException();
    }
}
