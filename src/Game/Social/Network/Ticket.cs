namespace Hopreel.Game.Social.Network;

/// <summary>A picture of a ticket with a code that friends can enter.</summary>
public sealed class Ticket : Image
{
    const float CodeWidth = 440,
        CodeY = -22,
        LineY = 96;

    readonly Label code = new("", Styles.Logo)
    {
        Width = CodeWidth,
        Height = 120,
        Y = CodeY,
    };

    /// <param name="textKey">Text that says what the ticket is for.</param>
    public Ticket(string textKey)
        : base("social/ticket") =>
        Add(
            new Caption(textKey, Styles.Tag)
            {
                Y = LineY,
                Width = CodeWidth,
                Height = 40,
            },
            code
        );

    public string Code
    {
        get => code.Text;
        set => code.Text = value;
    }
}
