namespace Hopreel.Common.Core.Localisation;

/// <summary>An object or component with texts of its own. It is told when they are to be others.</summary>
public interface ILocalize
{
    void OnLanguageSwitch();
}
