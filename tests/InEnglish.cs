using System.Runtime.CompilerServices;

namespace Hopreel.Tests;

/// <summary>Tests read English texts, whatever the developer's computer speaks.</summary>
static class InEnglish
{
    [ModuleInitializer]
    internal static void Speak() => Environment.SetEnvironmentVariable("LANG", "en");
}
