using System.Text.Json.Serialization;

namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>What may pass over a fair.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<Sight>))]
public enum Sight
{
    ShootingStar,
    Bird,
    PaperPlane,
    Fireworks,
}
