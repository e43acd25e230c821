using System.Runtime.CompilerServices;
using static SDL.SDL3;

namespace Hopreel.Tests;

/// <summary>Tests read English texts, and live in no country, whatever the developer's computer says.</summary>
static class InEnglish
{
    [ModuleInitializer]
    internal static void Speak() => SDL_SetHint(SDL_HINT_PREFERRED_LOCALES, "en"u8);
}
