namespace Hopreel.Common.Ui.Popups;

/// <summary>The texts and buttons of a question. All texts are already in the player's language.</summary>
public sealed record AlertPopupParameters
{
    public string TitleText { get; init; } = "";
    public string DescriptionText { get; init; } = "";

    /// <summary>The look: 0 is the usual one, and 1 is red, for an action that cannot be undone.</summary>
    public int TemplateType { get; init; }

    /// <summary>The text of the button that declines. If empty, the button says "No".</summary>
    public string ButtonDeniedText { get; init; } = "";

    /// <summary>The text of the button that accepts. If empty, the button says "Yes".</summary>
    public string ButtonAcceptText { get; init; } = "";

    public bool ShowButtonDenied { get; init; } = true;
    public bool ShowButtonAccept { get; init; } = true;
}
