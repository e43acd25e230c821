/*
 * Names four parts of a day, numbered from Day = 0, not chronologically.
 */
namespace Hopreel.Game.Core.Foundation;

public enum TimeOfDay { Day, Night, Morning, Evening }
