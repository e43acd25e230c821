namespace Hopreel.Common.Ui.Kit.Lists;

/// <summary>The search field above a list. The button with the round arrow shows the whole list again.</summary>
public sealed class KitSearch : Row
{
    public const float RowHeight = 110;

    const int MinLength = 3;
    const float FieldWidth = 478;

    readonly KitField field;

    public KitSearch(string placeholderKey)
        : base(gap: 14)
    {
        Height = RowHeight;
        field = new(FieldWidth, placeholderKey) { Name = "Search", ExtractFromPaste = Links.ExtractCode };
        Add(
            field,
            new KitIconButton(ButtonColour.Blue, "icons/search") { Name = "Find", WhenClicked = Find },
            new KitIconButton(ButtonColour.Orange, "icons/refresh") { Name = "ShowAll", WhenClicked = Clear }
        );
        field.Submitted += _ => Find();
    }

    /// <summary>Raised with the text to search for; "" for the whole list.</summary>
    public event Action<string>? Changed;

    /// <summary>The current search text; "" while the whole list is shown.</summary>
    public string SearchText { get; private set; } = "";

    public void Clear()
    {
        field.Text = "";
        Show("");
    }

    void Find()
    {
        if (field.Text.Length < MinLength)
            UIInformationWindowPopup.Tell("Search.Short", MinLength);
        else
            Show(field.Text);
    }

    void Show(string text)
    {
        SearchText = text;
        Changed.Raise(text);
    }
}
