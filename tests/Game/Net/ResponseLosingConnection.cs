namespace Hopreel.Tests.Game.Net;

/// <summary>A connection on which the server processes requests, but the game gets some responses late or never.</summary>
sealed class ResponseLosingConnection() : DelegatingHandler(new SocketsHttpHandler())
{
    /// <summary>Responses to requests whose path ends with this are lost.</summary>
    public string Loses = "nothing";

    /// <summary>Responses to requests whose path ends with this are held back until the task is completed.</summary>
    public (string Path, Task Until) Holds = ("nothing", Task.CompletedTask);

    /// <summary>Seconds of game time by which all responses are late.</summary>
    public double Delay;

    /// <summary>Whether a response has been lost, whether no request gets through, and whether a response has been held back.</summary>
    public volatile bool HasLost,
        IsCut,
        IsHolding;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        if (IsCut)
            throw new HttpRequestException("the connection is cut");
        var answer = await base.SendAsync(request, cancellation);
        if (Delay > 0)
            await MonitoredConnection.Delay(request, Delay);
        var (path, until) = Holds;
        if (request.RequestUri!.AbsolutePath.EndsWith(path))
        {
            IsHolding = true;
            await MonitoredConnection.HoldBack(request, until);
        }
        if (!request.RequestUri.AbsolutePath.EndsWith(Loses))
            return answer;
        HasLost = true;
        throw new HttpRequestException("the connection broke");
    }
}
