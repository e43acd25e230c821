namespace Hopreel.Tests;

/// <summary>A test that runs only on Linux. Other systems skip it.</summary>
sealed class LinuxFactAttribute : FactAttribute
{
    public const string Reason = "Needs Linux: symbolic links, file modes, signals, long paths, or files that can be replaced while they are open.";

    public LinuxFactAttribute() => Skip = OperatingSystem.IsLinux() ? null : Reason;
}

/// <inheritdoc cref="LinuxFactAttribute"/>
sealed class LinuxTheoryAttribute : TheoryAttribute
{
    public LinuxTheoryAttribute() => Skip = OperatingSystem.IsLinux() ? null : LinuxFactAttribute.Reason;
}
