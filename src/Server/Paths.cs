namespace Hopreel.Server;

/// <summary>Something that the server answers to.</summary>
sealed record ServerPath(string Name, Needs Needs, Func<Call, object?> Handler, string Method = "POST");

/// <summary>All that the server answers to; anything else is not found.</summary>
static class Paths
{
    public static readonly ServerPath[] All =
    [
        new("v2/link.login.v3", Needs.Signature, Accounts.Login),
        new("v2/link.service", Needs.Token, Accounts.LinkService),
        new("v2/data.remove", Needs.Session, Accounts.Remove),

        new("v2/state.save", Needs.Session, Saves.Save),
        new("v2/state.load", Needs.Session, Saves.Load),
        new("v2/state.check", Needs.SessionOrNetwork, Saves.Check),

        new("v2/ip", Needs.Signature, Startup.Whereabouts),
        new("v2/versions", Needs.Nothing, Startup.Versions, "GET"),
        new("v2/offers.list", Needs.Nothing, Startup.Offers),
        new("v2/log", Needs.Nothing, Startup.Log),
    ];
}
