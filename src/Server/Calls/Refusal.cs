namespace Hopreel.Server.Calls;

/// <summary>Ends a call without effect; the caller reads why.</summary>
sealed class Refusal(string why, int code = 0, string status = "error") : Exception(why)
{
    public int Code => code;

    public string Status => status;
}
