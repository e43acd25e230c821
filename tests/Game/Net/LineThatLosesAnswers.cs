/*
 * Forwards requests to the real server unless IsCut is set, then compares the end of the path with
 * Holds and Loses. A lost answer becomes an exception only after the server has already acted on
 * the request.
 */
namespace Hopreel.Tests.Game.Net;

/// <summary>The server does what it is asked, but nobody hears of it, or only later.</summary>
sealed class LineThatLosesAnswers() : DelegatingHandler(new SocketsHttpHandler())
{
    public string Loses = "nothing";
    public (string Path, Task Until) Holds = ("nothing", Task.CompletedTask);
    public volatile bool HasLost, IsCut, IsHolding;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        if (IsCut) throw new HttpRequestException("the line is cut");
        var answer = await base.SendAsync(request, cancellation);
        if (request.RequestUri!.AbsolutePath.EndsWith(Holds.Path))
        {
            // Set before the wait, so a test can tell that the server has answered.
            IsHolding = true;
            await Holds.Until;
        }
        if (!request.RequestUri.AbsolutePath.EndsWith(Loses)) return answer;
        HasLost = true;
        throw new HttpRequestException("the line broke");
    }
}
