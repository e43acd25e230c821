namespace Hopreel.Common.Ui.Popups;

/// <summary>The terms that the player agrees to.</summary>
public sealed class UITermsPopup()
    : UIPagePopup(
        "AcceptTerms.Terms",
        "Terms.End",
        ("icons/slot-machine", "Terms.Play"),
        ("icons/shop", "Terms.Shop"),
        ("icons/friends", "Terms.Players"),
        ("icons/heart", "Terms.Kind"),
        ("icons/lantern", "Terms.Care")
    );
