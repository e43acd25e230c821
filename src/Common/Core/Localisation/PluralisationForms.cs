using System.Globalization;
using System.Text.RegularExpressions;

namespace Hopreel.Common.Core.Localisation;

/// <summary>
/// A language's plural rules: regular expressions, separated by semicolons. The plural form of a number is the index of the first expression that matches it.
/// If none matches, the form is the number of expressions.
/// </summary>
public sealed class PluralisationForms(string rules)
{
    readonly Regex[] forms = Parse(rules);

    public string GetPluralizedKey(string key, long number)
    {
        int form = Array.FindIndex(forms, rule => rule.IsMatch(number.ToString(CultureInfo.InvariantCulture)));
        return $"{key}.pf{(form < 0 ? forms.Length : form)}";
    }

    // Logs a mistake instead of throwing, because the game could not even show its first window without a language.
    static Regex[] Parse(string rules)
    {
        try
        {
            return [.. rules.Split(';', StringSplitOptions.RemoveEmptyEntries).Select(rule => new Regex(rule))];
        }
        catch (ArgumentException e)
        {
            App.Log.Error("the text plural_forms", e);
            return [];
        }
    }
}
