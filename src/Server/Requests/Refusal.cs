namespace Hopreel.Server.Requests;

/// <summary>Thrown to reject a request. All its changes are rolled back, and the caller gets the message.</summary>
sealed class Refusal(string why, int code = 0, string status = "error") : Exception(why)
{
    public int Code => code;

    public string Status => status;
}
