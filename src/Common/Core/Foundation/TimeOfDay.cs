/*
 * Divides the local day for greetings: Night starts at hour 0, Morning at 6, Day at 12, Evening at
 * 18.
 */
namespace Hopreel.Common.Core.Foundation;

public enum TimeOfDay
{
    Day,
    Night,
    Morning,
    Evening,
}
