using System.Text.RegularExpressions;

namespace Hopreel.Game.Ui.Localisation;

/// <summary>A language's plural rules: the first expression that fits a number names the form.</summary>
public sealed class PluralisationForms(string rules)
{
    readonly Regex[] forms = [.. rules.Split(';').Select(rule => new Regex(rule))];

    public string GetPluralizedKey(string key, string number)
    {
        int form = Array.FindIndex(forms, rule => rule.IsMatch(number));
        return $"{key}.pf{(form < 0 ? forms.Length : form)}";
    }
}
