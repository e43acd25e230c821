using System.Net;

namespace Hopreel.Game.Net;

/// <summary>
/// A request to the game server. It always ends, but never before the call that sends it has returned. A missing, late or unreadable answer is a failure.
/// </summary>
public sealed class GameServerRequest<T> : IPending<T>
    where T : class
{
    Action<T>? resultHandlers;

    internal GameServerRequest() { }

    /// <param name="whenAnswered">Called with the answer before anything that waits for the request.</param>
    internal GameServerRequest(HttpClient client, HttpRequestMessage message, Action<GameServerResponse<T>>? whenAnswered) =>
        App.RunInBackground(
            () => Send(client, message),
            text =>
            {
                var answer = Read(text);
                whenAnswered.Raise(answer);
                Finish(answer);
            },
            problem => Finish(CreateFailure(Explain(problem), (int?)(problem as HttpRequestException)?.StatusCode ?? 0))
        );

    /// <summary>When the request was sent, as Unix time in milliseconds by this computer's clock.</summary>
    public long SentAt { get; } = App.Clock.UtcMilliseconds;

    public bool IsDone => Answer != null;

    /// <summary>Null until the request is done.</summary>
    public GameServerResponse<T>? Answer { get; private set; }

    /// <inheritdoc/>
    public T? Result => Answer is { Status: GameServerResponseStatus.Ok } ? Answer.data : null;

    internal static GameServerResponse<T> CreateFailure(string problem, int code = 0)
    {
        App.Log.Info($"no answer from the game server: {problem}");
        return new() { status = problem, code = code };
    }

    /// <summary>Adds a handler for the data of a successful answer. It runs before the routines that wait for the request continue.</summary>
    public GameServerRequest<T> OnSuccess(Action<T> handler)
    {
        resultHandlers += handler;
        return this;
    }

    internal void Finish(GameServerResponse<T> answer)
    {
        Answer = answer;
        if (Result is { } result)
            resultHandlers.Raise(result);
    }

    // Some messages, such as that of a failed TLS connection, do not contain the cause.
    static string Explain(Exception problem) =>
        problem.GetBaseException().Message is var cause && problem.Message.Contains(cause) ? problem.Message : $"{problem.Message} ({cause})";

    static async Task<string> Send(HttpClient client, HttpRequestMessage message)
    {
        using (message)
        {
            using var response = await client.SendAsync(message);
            return await response.EnsureSuccessStatusCode().Content.ReadAsStringAsync();
        }
    }

    static GameServerResponse<T> Read(string text)
    {
        // Some servers answer a path that they do not know with this text, and not with the HTTP status.
        if (text == "Not Found")
            return new() { code = (int)HttpStatusCode.NotFound };
        try
        {
            return FieldJson.ReadWhatFits<GameServerResponse<T>>(text, wrong => App.Log.Warn($"the game server's answer has a wrong value: {wrong}"));
        }
        catch (Exception e)
        {
            return CreateFailure(e.Message);
        }
    }
}
