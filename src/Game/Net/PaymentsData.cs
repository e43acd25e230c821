namespace Hopreel.Game.Net;

/// <summary>Something that the player has paid for on the social network's page.</summary>
public sealed class PaymentsData
{
    public string id = "";

    public List<Item> items = [];

    /// <summary>What the game has written on it.</summary>
    public string note = "";

    public sealed class Item
    {
        /// <summary>The address of its page.</summary>
        public string product = "";

        public int quantity = 1;
    }
}
