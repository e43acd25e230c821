using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using Hopreel.Server.Social;

namespace Hopreel.Server.Door;

/// <summary>Writes what goes back. For the records that lists have hundreds of the compiler prepares it, which takes a quarter of the time.</summary>
[JsonSerializable(typeof(PlayerRecord)), JsonSerializable(typeof(ClanRecord))]
sealed partial class Answers : JsonSerializerContext
{
    static readonly JsonSerializerOptions json = new(JsonSerializerDefaults.Web)
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        TypeInfoResolver = JsonTypeInfoResolver.Combine(new Answers(), new DefaultJsonTypeInfoResolver()),
    };

    public static byte[] ToJson(Reply reply) => JsonSerializer.SerializeToUtf8Bytes(reply, json);
}
