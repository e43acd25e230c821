using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Phone;

namespace Hopreel.Game.Shop.Store;

/// <summary>
/// The store for a game that runs in the social network's page. The network reports each payment to the game server. The server reports it to the
/// player's game, again and again, until the save contains the goods. So the player gets them on whichever computer they play.
/// </summary>
public sealed class SocialNetworkStore : IStore
{
    static readonly PerRun<string> secret = new(() => "");

    readonly IStore page;
    readonly HashSet<string> reportedTransactions = [];
    bool isAccepted;
    (IReadOnlyList<StoreProduct> Products, Action<IReadOnlyList<StoreProduct>> Answer)? pendingConnect;

    /// <param name="page">
    /// The page where the player pays. The network's real page is not available here, so the built-in store takes its place, and this class tells the game
    /// server what the network would tell it.
    /// </param>
    public SocialNetworkStore(IStore page)
    {
        this.page = page;
        page.Purchased += ReportToServer;
        GameServer.Instance.NewsReceived += ReadPayments;
    }

    public event Action<StorePurchase>? Purchased;

    /// <summary>The secret with which the network signs payments. Empty if the game does not run in the network's page.</summary>
    public static string Secret
    {
        get => secret.Value;
        set => secret.Value = value;
    }

    public bool RestoresPurchases => true;

    /// <summary>
    /// Asks for the prices of the products. The answer comes only when the game is connected to a game server that accepts the network's payments.
    /// </summary>
    public void Connect(IReadOnlyList<StoreProduct> products, Action<IReadOnlyList<StoreProduct>> answer)
    {
        if (isAccepted)
            page.Connect(products, answer);
        else
            pendingConnect = (products, answer);
    }

    public void Buy(string productId, string note, Action<StoreFailure> fail)
    {
        if (GameServer.Instance.IsOnline)
            page.Buy(productId, note, fail);
        else
            fail(StoreFailure.NoConnection);
    }

    public bool CanPay(decimal price, int days) => page.CanPay(price, days);

    /// <summary>Does nothing, because the game server finds out from the save which payments are settled.</summary>
    public void Confirm(string transaction) { }

    /// <summary>Returns a payment in the network's format: a signature and the payment, both in base64url.</summary>
    public static string Sign(JsonObject payment, string secret)
    {
        string signed = Base64Url.EncodeToString(Encoding.UTF8.GetBytes(payment.ToJsonString()));
        return $"{Base64Url.EncodeToString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(signed)))}.{signed}";
    }

    void ReadPayments(CheckData news)
    {
        foreach (var payment in news.payments.Where(static payment => payment.status == "completed"))
        {
            string[] pieces = [.. payment.items.SelectMany(static item => Enumerable.Repeat(Path.GetFileNameWithoutExtension(item.product), item.quantity))];
            // Gives the ID of the payment itself only to the last item, so that a save with this ID contains all items of the payment.
            for (int left = pieces.Length - 1; left >= 0; left--)
                Purchased.Raise(
                    new()
                    {
                        transaction = left == 0 ? payment.id : $"{payment.id} {left}",
                        productId = pieces[left],
                        note = payment.note,
                    }
                );
        }
        isAccepted = news.paypage;
        if (!isAccepted)
            return;
        // When connected, the page reports again all payments that the server has not received.
        var (products, answer) = pendingConnect ?? ([], static _ => { });
        pendingConnect = null;
        page.Connect(products, answer);
    }

    void ReportToServer(StorePurchase paid)
    {
        // Skips payments that the server has received in this run, because the page reports every permanent product again at each connection.
        if (reportedTransactions.Contains(paid.transaction))
            return;
        var payment = new JsonObject
        {
            ["id"] = paid.transaction,
            ["status"] = "completed",
            ["request_id"] = AppUtils.GetUserTag(),
            ["note"] = paid.note,
            ["items"] = new JsonArray(
                new JsonObject { ["product"] = $"{ResourceManager.GetGeneralSettings().GetBaseURL()}fb/{paid.productId}.html", ["quantity"] = 1 }
            ),
        };
        var report = GameServer.Instance.Ask<object>("facebook.payment", new JsonObject { ["signed_request"] = Sign(payment, Secret) });
        report.OnSuccess(_ =>
        {
            reportedTransactions.Add(paid.transaction);
            page.Confirm(paid.transaction);
            GameServer.Instance.DelayedCheck(0);
        });
    }
}
