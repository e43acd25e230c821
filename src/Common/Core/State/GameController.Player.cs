namespace Hopreel.Common.Core.State;

/// <summary>The player's progress, and the texts that they have typed.</summary>
public sealed partial class GameController
{
    public const string UserInputNick = "usernick";

    public bool IsProgressLoaded() => StorageController.Instance.isReady;

    /// <summary>The highest level that the player has reached. It decides which features are open. 0 until the save has been read.</summary>
    public int HighestLevel => Progress?.HighestLevel ?? 0;

    public int Level => Progress?.Level ?? 0;

    public int GetSpinCount() => Progress?.Spin ?? 0;

    public List<UserData.UserInput> GetUserInputDict() => StorageController.User.userInputs;

    public string? GetUserInput(string key) => GetUserInputDict().Find(input => input.key == key).name;

    public void SetUserInput(string key, string value)
    {
        if (key == "" || Progress is not { } progress)
            return;
        progress.EverShowInputDialog = true;
        progress.Deeds++;
        var inputs = GetUserInputDict();
        inputs.RemoveAll(input => input.key == key);
        inputs.Add(new() { key = key, name = value });
        Save();
    }
}
