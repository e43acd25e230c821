using Hopreel.Game.Social.Mail;

namespace Hopreel.Game.Social;

/// <summary>Other players: gifts and lives from them, letters, clans and ranks.</summary>
public sealed class SocialFeature : Feature
{
    public override SavePart[] Save => [SavePart.Of<RequestData>("requestData"), SavePart.Of<MailData>("mailData")];

    public override Action[] Managers => [RequestsManager.Wake];
}
