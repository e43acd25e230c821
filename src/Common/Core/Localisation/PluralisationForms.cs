using System.Globalization;
using System.Text.RegularExpressions;

namespace Hopreel.Common.Core.Localisation;

/// <summary>
/// A language's plural rules: expressions parted by semicolons. The first that fits a number names the form, and a form
/// more is for all other numbers.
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
