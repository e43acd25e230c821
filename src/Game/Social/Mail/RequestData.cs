using System.Text.Json.Serialization;

namespace Hopreel.Game.Social.Mail;

/// <summary>The part of the save with the gifts and lives that wait in the player's inbox.</summary>
public sealed class RequestData : BaseData
{
    public List<SRequest> requests = [];

    public struct SRequest
    {
        /// <inheritdoc cref="SavedRecord"/>
        [JsonExtensionData]
        public UnknownFields? unknown;

        public int requestType;
        public int index;
        public string pack;

        /// <summary>Number of equal packs in this entry; 0 counts as 1.</summary>
        public int count;

        // The game stores these fields, but never reads them.
        public string FacebookID;
        public string FristName;
        public string PictureUrl;
        public string UserTag;
        public string GameName;

        internal readonly int Count => Math.Max(count, 1);
    }
}
