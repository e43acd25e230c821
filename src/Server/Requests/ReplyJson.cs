using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using Hopreel.Server.Social;

namespace Hopreel.Server.Requests;

/// <summary>
/// Converts responses to JSON. For player and clan records, of which a list can have hundreds, the converter is generated at compile time: that is four times
/// as fast.
/// </summary>
[JsonSerializable(typeof(PlayerRecord)), JsonSerializable(typeof(ClanRecord))]
sealed partial class ReplyJson : JsonSerializerContext
{
    static readonly JsonSerializerOptions json = new(JsonSerializerDefaults.Web)
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        TypeInfoResolver = JsonTypeInfoResolver.Combine(new ReplyJson(), new DefaultJsonTypeInfoResolver()),
    };

    public static byte[] ToJson(Reply reply) => JsonSerializer.SerializeToUtf8Bytes(reply, json);
}
