using System.Diagnostics.CodeAnalysis;

namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>While a <see cref="HelpingHand"/> is visible, darkens the map except for the object that the hand points at.</summary>
public sealed class Spotlight : Masked
{
    const float StartScale = 3;

    readonly HelpingHand hand;
    readonly SceneObject lit;

    /// <param name="lit">The object that stays bright.</param>
    [SetsRequiredMembers]
    public Spotlight(HelpingHand hand, SceneObject lit)
    {
        (this.hand, this.lit, CutsOut) = (hand, lit, true);
        float breadth = lit.Size.Length() * 1.15f;
        Mask = new Image("kit/spot") { Width = breadth, Height = breadth };
        Add(new WindowBackdrop { Touchable = false });
    }

    protected override void OnLateUpdate()
    {
        Opacity = hand.Opacity;
        Mask.Scale = float.Lerp(StartScale, 1, Opacity);
        Mask.WorldPosition = lit.WorldPosition;
    }
}
