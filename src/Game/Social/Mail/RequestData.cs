using System.Text.Json.Serialization;

namespace Hopreel.Game.Social.Mail;

/// <summary>Gifts and lives that wait in the player's inbox.</summary>
public sealed class RequestData : BaseData
{
    public List<SRequest> requests = [];

    public struct SRequest
    {
        /// <inheritdoc cref="SavedRecord"/>
        [JsonExtensionData] public UnknownFields? unknown;

        public int requestType;
        public int index;
        public string pack;

        /// <summary>So many of the same lie here together; 0 for a single one.</summary>
        public int count;

        // Kept, but not read.
        public string FacebookID;
        public string FristName;
        public string PictureUrl;
        public string UserTag;
        public string GameName;

        internal readonly int Count => Math.Max(count, 1);
    }
}
