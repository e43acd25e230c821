namespace Hopreel.Common.Core.Foundation;

public static class EnumNames
{
    /// <summary>A value's name as art, sounds and texts carry it in their file names: in small letters.</summary>
    public static string FileName(this Enum value) => value.ToString().ToLowerInvariant();
}
