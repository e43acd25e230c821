namespace Hopreel.Common.Core.State;

/// <summary>Something to call the player back for.</summary>
/// <param name="Name">Its texts are Name.Title and Name.Text.</param>
/// <param name="Time">When, on the player's clock.</param>
/// <param name="Icon">In art/icons.</param>
/// <param name="Window">What opens when he comes, if any.</param>
public sealed record LocalNotification(string Name, DateTime Time, string Icon, string Window = "");
