namespace Hopreel.Game.Social.Players;

/// <summary>Asks the player for a name. He comes back with one that is fit for every list, or with none.</summary>
public sealed class UIUserInputWindow : UIPopupWindow
{
    /// <summary>Chats keep what is written between such signs.</summary>
    const char Separator = '@';

    const float TagWidth = 370, TagLineY = -26;

    readonly Caption question = PopupPanel.Paragraph();
    readonly KitField field = new(640, "UserInput.Hint") { Name = "Name", Check = Check };
    readonly KitName written = new(TagWidth, Styles.Body with { Size = 60, Weight = FontWeight.Black }) { Align = Anchor.Centre, Y = TagLineY };
    readonly KitButton accept = new(ButtonColour.Green, "Button.OK");

    public void OpenPopup(Action<PopupCallbackParameters> callback, UserInputPopupParameters parameters)
    {
        question.Text = parameters.Text;
        field.MaxLength = parameters.CharacterLimit;
        field.Text = parameters.InitialValue;
        ShowTag(field.Text);
        OpenPopup(callback);
        field.Focus();
    }

    public override void TryCloseWindowByEscapeButton() => CloseWindow(PopupCallbackType.Skip);

    protected internal override void Layout()
    {
        Show(new PopupPanel("UserInput.Title") { Children = [new Image("social/name-tag") { Children = [written] }, question, field, accept] });
        field.Changed += ShowTag;
        field.Submitted += _ => Accept();
        accept.Clicked += Accept;
    }

    protected override void OnCloseButtonClick() => CloseWindow(PopupCallbackType.Skip);

    void ShowTag(string text)
    {
        written.Show(Fit(text));
        accept.Interactable = Fit(text) != "";
    }

    void Accept()
    {
        if (Fit(field.Text) is not "" and var name) CloseWindow(new PopupCallbackParameters(PopupCallbackType.Accepted, name));
    }

    // Blanks stand alone, and between letters.
    static char? Check(string text, int place, char letter) => letter switch
    {
        Separator or '\'' => null,
        ' ' when place == 0 || text[place - 1] == ' ' || (place < text.Length && text[place] == ' ') => null,
        _ => letter,
    };

    // What was there before, or is left when letters are taken out, went through no check.
    static string Fit(string text) =>
        string.Join(' ', text.Replace("'", "").Replace($"{Separator}", "").Split(' ', StringSplitOptions.RemoveEmptyEntries));
}
