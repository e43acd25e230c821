using System.Text.Json.Serialization;

namespace Hopreel.Common.Core.Save;

/// <summary>Base class of all records in the save. Fields that another build has stored and this one does not know are kept.</summary>
public abstract class SavedRecord
{
    [JsonExtensionData]
    public UnknownFields? unknown;
}
