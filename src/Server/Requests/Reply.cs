using System.Text.Json;
using System.Text.Json.Serialization;

namespace Hopreel.Server.Requests;

/// <summary>
/// The response to any request, successful or not. A handler returns only its <see cref="Data"/>, or a whole reply if it sets other fields.
/// </summary>
sealed record Reply(object? Data)
{
    public string Status { get; init; } = "ok";

    public int Code { get; init; }

    public string GameErrorMessage { get; init; } = "";

    public string Message { get; init; } = "";

    public List<Grant>? Grants { get; init; }

    public int? Listtype { get; init; }

    public string? City { get; init; }

    public string? Country { get; init; }

    public static Reply FromRefusal(Refusal refusal) =>
        new(Data: null)
        {
            Status = refusal.Status,
            Code = refusal.Code,
            GameErrorMessage = refusal.Message,
        };
}

/// <summary>JSON text that is written into a response as it is.</summary>
[JsonConverter(typeof(Writer))]
sealed record RawJson(byte[] Text)
{
    sealed class Writer : JsonConverter<RawJson>
    {
        public override RawJson Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => throw new NotSupportedException();

        public override void Write(Utf8JsonWriter writer, RawJson value, JsonSerializerOptions options) =>
            writer.WriteRawValue(value.Text, skipInputValidation: true);
    }
}
