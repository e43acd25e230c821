using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>Base class of records in the save. If another build has stored fields that this build does not know, they are kept.</summary>
public abstract class SavedRecord
{
    [JsonExtensionData]
    public UnknownFields? unknown;
}
