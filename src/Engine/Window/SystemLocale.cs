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
            return preferred is not { Count: > 0 } ? new("", "") : new(Text(preferred[0].language), Text(preferred[0].country));

            static string Text(byte* letters) => Marshal.PtrToStringUTF8((nint)letters) ?? "";
        }
    }
}
