using System.Text.Json.Serialization;

namespace Hopreel.Common.Ui.Map.Travel;

/// <summary>What may pass over the map now and then.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<Sight>))]
public enum Sight
{
    ShootingStar,
    Bird,
    PaperPlane,
    Fireworks,
}
