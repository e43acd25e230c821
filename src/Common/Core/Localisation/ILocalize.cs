namespace Hopreel.Common.Core.Localisation;

/// <summary>Implemented by objects and components that show texts, to update them when the language changes.</summary>
public interface ILocalize
{
    void OnLanguageSwitch();
}
