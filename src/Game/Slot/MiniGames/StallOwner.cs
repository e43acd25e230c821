using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Slot.MiniGames;

/// <summary>
/// Picture and name of another player, who is shown as the owner of a mini-game's hats or machines. Hidden as long as the game knows no other player.
/// </summary>
sealed class StallOwner : SceneObject
{
    const float NameGap = 54,
        NameHeight = 92;

    readonly string textKey;
    readonly PlayerIcon face;
    readonly Label name;

    /// <param name="textKey">Key of the text that says what belongs to the owner, such as "{0}'s hats".</param>
    public StallOwner(string textKey, float side, float nameWidth)
    {
        this.textKey = textKey;
        (Name, Width, Height) = ("Owner", side, side);
        Add(face = new(side));
        Add(
            name = new("", Styles.Gold)
            {
                Y = -side / 2 - NameGap,
                Width = nameWidth,
                Height = NameHeight,
                Wrap = true,
                LineSpacing = .9f,
            }
        );
    }

    public void ShowRandomPlayer()
    {
        var met = RankingPlayers.Instance.PickRandom();
        (Active, Opacity) = (met != null, 1);
        if (met == null)
            return;
        name.Text = Language.Get(textKey, met.Info.DisplayName);
        face.Show(met.Info);
    }
}
