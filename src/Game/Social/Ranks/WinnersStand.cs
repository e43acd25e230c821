namespace Hopreel.Game.Social.Ranks;

/// <summary>Three steps for the first three of a ranking, who jump onto them.</summary>
public sealed class WinnersStand : Image
{
    const float Growing = .4f, Delay = .12f;

    static readonly (float X, float Y)[] steps = [(0, 186), (-190, 122), (190, 86)];

    readonly SceneObject winners = new("Winners") { Anchor = Anchor.Bottom };

    public WinnersStand() : base("social/winners-stand") => Add(winners);

    public void Clear() => winners.DestroyChildren();

    /// <param name="pictures">The best first.</param>
    public void Show(IEnumerable<SceneObject> pictures)
    {
        Clear();
        foreach (var (picture, step) in pictures.Zip(steps))
        {
            picture.Pivot = new(.5f, 0);
            picture.Position = new(step.X, step.Y);
            winners.Add(picture).ScaleFrom(0, Growing).Ease(Ease.OutBack).Delay(Delay * winners.Children.Count);
        }
    }
}
