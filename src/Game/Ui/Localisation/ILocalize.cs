namespace Hopreel.Game.Ui.Localisation;

/// <summary>A view that shows texts and shows them anew when the language changes.</summary>
public interface ILocalize
{
    void OnLanguageSwitch();
}
