using System.Runtime.CompilerServices;
using static SDL.SDL3;

namespace Hopreel.Tests;

/// <summary>Runs all tests in English and without a country, whatever the computer's language settings are.</summary>
static class InEnglish
{
    [ModuleInitializer]
    internal static void SetLocale() => SDL_SetHint(SDL_HINT_PREFERRED_LOCALES, "en"u8);
}
