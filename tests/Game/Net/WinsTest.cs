using Hopreel.Phone;

namespace Hopreel.Tests.Game.Net;

/// <summary>Base class of random tests that follow each win through the saves on several computers and game servers.</summary>
public abstract class WinsTest : OnlineGameTest
{
    const string Earned = "earned";

    /// <summary>In seconds. Frames are longer than in the game, to save time. This is possible because nothing is drawn.</summary>
    protected const float Frame = .05f;

    protected readonly Story story;

    /// <summary>The coins of each win. The saves list the indices of the wins that they contain.</summary>
    protected readonly List<int> earned = [];

    protected Random random = null!;

    protected WinsTest() => story = new(() => $"{clock.Now:yyyy-MM-dd HH:mm:ss}");

    protected void Earn(GameHost game, string place)
    {
        // While the game loads another save, the player cannot play.
        if (game.IsOpen("WaitBackground"))
            return;
        int coins = random.Next(2000, 9000);
        story.Tell($"{place} has win {earned.Count}");
        GameHost.Game.SetUserInput(Earned, Text([.. Wins(), earned.Count]));
        GameHost.Game.AddRewardCoins(coins);
        earned.Add(coins);
        game.Step();
    }

    protected static int[] Wins() => Wins(StorageController.Instance.data);

    protected static int[] Wins(SaveUserData save) => Parse(save.userData.userInputs.Find(static input => input.key == Earned).name);

    protected static int[] Parse(string? text) => [.. (text ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];

    protected static string Text(int[] wins) => string.Join(' ', wins);

    protected void Check(bool holds, string problem) => Assert.True(holds, $"{problem}\n{story}");

    /// <summary>A guest book that knows every name at once, where the real one needs half a second.</summary>
    protected sealed class Guest : ISocialNetwork
    {
        const string NameKey = "guest.name";

        public SocialUser? User => ProtectedStore.Get(NameKey) is { Length: > 0 } name ? Find(name) : null;

        public string? FindUserId(string player) => ProtectedStore.GetFrom(player, NameKey) is { Length: > 0 } name ? Find(name).Id : null;

        public IReadOnlyList<string> Friends => [];

        public void FindAccount(string name, string word, Action<SocialUser> whenDone) => whenDone(Find(name));

        public void LogIn(SocialUser user) => ProtectedStore.Set(NameKey, user.Name);

        /// <summary>Forgets who is signed in, as earlier builds did when a player signed out.</summary>
        public static void LogOut() => ProtectedStore.Set(NameKey, "");

        public static SocialUser Find(string name) => new(string.Concat(name.Select(static letter => (int)letter)), $"of {name}", name);
    }
}
