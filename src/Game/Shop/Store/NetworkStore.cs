using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Phone;

namespace Hopreel.Game.Shop.Store;

/// <summary>
/// The store of a game that runs in the social network's page. The network tells the game server of each payment, and that tells the player's game, again
/// and again, until his save has the goods. So what he pays there comes to him on whichever computer he plays.
/// </summary>
public sealed class NetworkStore : IStore
{
    static readonly PerRun<string> secret = new(() => "");

    readonly IStore page;
    readonly HashSet<string> told = [];
    bool isOpen;
    (IReadOnlyList<StoreProduct> Products, Action<IReadOnlyList<StoreProduct>> Answer)? asked;

    /// <param name="page">
    /// Where he pays. There is no such page here: the fair's own store stands in for it, and what the network would tell the game server is told below.
    /// </param>
    public NetworkStore(IStore page)
    {
        this.page = page;
        page.Purchased += TellServer;
        GameServer.Instance!.Checked += Hear;
    }

    public event Action<StorePurchase>? Purchased;

    /// <summary>What the network signs payments with. "" for a game that runs elsewhere.</summary>
    public static string Secret
    {
        get => secret.Value;
        set => secret.Value = value;
    }

    public bool FollowsSaves => true;

    /// <summary>Answers once a game server is there that takes the network's word.</summary>
    public void Connect(IReadOnlyList<StoreProduct> products, Action<IReadOnlyList<StoreProduct>> answer)
    {
        if (isOpen) page.Connect(products, answer);
        else asked = (products, answer);
    }

    public void Buy(string productId, string note, Action<StoreFailure> fail)
    {
        if (GameServer.Instance!.IsOnline) page.Buy(productId, note, fail);
        else fail(StoreFailure.NoConnection);
    }

    public bool CanPay(decimal price, int days) => page.CanPay(price, days);

    /// <summary>The game server reads it in the save.</summary>
    public void Confirm(string transaction) { }

    /// <summary>A payment as the network sends it.</summary>
    public static string Sign(JsonObject payment, string secret)
    {
        string signed = Base64Url.EncodeToString(Encoding.UTF8.GetBytes(payment.ToJsonString()));
        return $"{Base64Url.EncodeToString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(signed)))}.{signed}";
    }

    void Hear(CheckData news)
    {
        foreach (var payment in news.payments)
        {
            string[] pieces = [.. payment.items.SelectMany(static item => Enumerable.Repeat(Path.GetFileNameWithoutExtension(item.product), item.quantity))];
            // Only the last is called like the payment itself: once a save knows that name, it has all of them.
            for (int left = pieces.Length - 1; left >= 0; left--)
                Purchased.Raise(new() { transaction = left == 0 ? payment.id : $"{payment.id} {left}", productId = pieces[left], note = payment.note });
        }
        isOpen = news.paypage;
        if (!isOpen) return;
        // The page tells once more what the server has not heard.
        var (products, answer) = asked ?? ([], static _ => { });
        asked = null;
        page.Connect(products, answer);
    }

    void TellServer(StorePurchase paid)
    {
        // What is his for good the page hands in each time that it is asked.
        if (told.Contains(paid.transaction)) return;
        var payment = new JsonObject
        {
            ["id"] = paid.transaction, ["status"] = "completed", ["request_id"] = AppUtils.GetUserTag(), ["note"] = paid.note,
            ["items"] = new JsonArray(new JsonObject { ["product"] = $"{ResourceManager.GetGeneralSettings().GetBaseURL()}fb/{paid.productId}.html", ["quantity"] = 1 }),
        };
        GameServer.Instance!.Ask<object>("facebook.payment", new JsonObject { ["signed_request"] = Sign(payment, Secret) }).Tell(_ =>
        {
            told.Add(paid.transaction);
            page.Confirm(paid.transaction);
            GameServer.Instance!.DelayedCheck(0);
        });
    }
}
