namespace Hopreel.Common.Core.Foundation;

public static class EnumNames
{
    /// <summary>The value's name in lower case, as used in the file names of art, sounds and texts.</summary>
    public static string FileName(this Enum value) => value.ToString().ToLowerInvariant();
}
