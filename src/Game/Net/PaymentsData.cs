namespace Hopreel.Game.Net;

/// <summary>A payment that the player has made on the social network's page.</summary>
public sealed class PaymentsData
{
    public string id = "";

    /// <summary>"completed" once the player has paid.</summary>
    public string status = "";

    public List<Item> items = [];

    /// <summary>What the game has attached to the order: the product as it was when the player bought it.</summary>
    public string note = "";

    public sealed class Item
    {
        /// <summary>Address of the product's page.</summary>
        public string product = "";

        public int quantity = 1;
    }
}
