namespace Hopreel.Game.Social.Mail;

/// <summary>Gifts and lives that wait in the player's inbox.</summary>
public sealed class RequestData : BaseData
{
    public List<SRequest> requests = [];

    public struct SRequest
    {
        public string FacebookID;
        public string FristName;
        public string PictureUrl;
        public int requestType;
        public int index;
        public string pack;
        public string UserTag;
        public string GameName;

        /// <summary>So many of the same lie here together; 0 for a single one.</summary>
        public int count;

        internal readonly int Count => Math.Max(count, 1);
    }
}
