using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>Whose hats or machines these are: another player, with his picture and name. Not there as long as nobody is known.</summary>
sealed class StallOwner : SceneObject
{
    const float NameGap = 54, NameHeight = 92;

    readonly string textKey;
    readonly PlayerIcon face;
    readonly Label name;

    /// <param name="textKey">Says what is his, told his name.</param>
    public StallOwner(string textKey, float side, float nameWidth)
    {
        this.textKey = textKey;
        (Name, Width, Height) = ("Owner", side, side);
        Add(face = new(side));
        Add(name = new("", Styles.Gold) { Y = -side / 2 - NameGap, Width = nameWidth, Height = NameHeight, Wrap = true, LineSpacing = .9f });
    }

    /// <summary>Somebody else comes in.</summary>
    public void Change()
    {
        var met = RankingPlayers.Instance!.Meet();
        (Active, Opacity) = (met != null, 1);
        if (met == null) return;
        name.Text = Language.Get(textKey, met.Info.Called);
        face.Show(met.Info);
    }
}
