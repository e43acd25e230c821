using System.Globalization;
using System.Text.RegularExpressions;

namespace Hopreel.Common.Core.Localisation;

/// <summary>
/// A language's plural rules: regular expressions, separated by semicolons. The index of the first one that matches a number is the number's plural form.
/// Numbers that match none have one further form.
/// </summary>
public sealed class PluralisationForms(string rules)
{
    readonly Regex[] forms = [.. rules.Split(';', StringSplitOptions.RemoveEmptyEntries).Select(rule => new Regex(rule))];

    public string GetPluralizedKey(string key, long number)
    {
        int form = Array.FindIndex(forms, rule => rule.IsMatch(number.ToString(CultureInfo.InvariantCulture)));
        return $"{key}.pf{(form < 0 ? forms.Length : form)}";
    }
}
