using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Hopreel.Engine.Window;

/// <summary>Language and country from the system's settings: two-letter codes such as "de" and "AT", or empty if unknown.</summary>
public readonly record struct SystemLocale(string Language, string Country)
{
    public static unsafe SystemLocale Current
    {
        get
        {
            using var preferred = SDL_GetPreferredLocales();
            if (preferred is not { Count: > 0 })
                return new("", "");
            string language = Text(preferred[0].language);
            // Systems name the two written forms of Norwegian, "nb" and "nn".
            return new(language is "nb" or "nn" ? "no" : language, Text(preferred[0].country));

            static string Text(byte* letters) => Marshal.PtrToStringUTF8((nint)letters) ?? "";
        }
    }
}
