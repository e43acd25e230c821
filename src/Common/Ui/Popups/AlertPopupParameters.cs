namespace Hopreel.Common.Ui.Popups;

/// <summary>What an alert says and offers. All texts are in the player's language already.</summary>
public sealed record AlertPopupParameters
{
    public string TitleText { get; init; } = "";
    public string DescriptionText { get; init; } = "";

    /// <summary>The title's look: 0 as usual, 1 for what cannot be undone.</summary>
    public int TemplateType { get; init; }

    /// <summary>"No" when it is empty.</summary>
    public string ButtonDeniedText { get; init; } = "";

    /// <summary>"Yes" when it is empty.</summary>
    public string ButtonAcceptText { get; init; } = "";

    public bool ShowButtonDenied { get; init; } = true;
    public bool ShowButtonAccept { get; init; } = true;
}
