using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>A record of the save. What another build has noted in it and this one does not know stays there.</summary>
public abstract class SavedRecord
{
    [JsonExtensionData] public UnknownFields? unknown;
}
