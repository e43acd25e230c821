/*
 * The constructor lays out the card with empty numbers, and Show then fills them in from a save. A
 * click hands the whole card to the callback, which can read the chosen game from Save.
 */
namespace Hopreel.Game.Net;

/// <summary>A card that shows one of the player's games: where it is stored, and how far the player has come.</summary>
sealed class SaveCard : Column
{
    const float CardWidth = 356,
        PillWidth = 236,
        ContentWidth = 276;

    readonly Caption level = new("", Styles.Gold);
    readonly KitPill coins = new(Goods.Coins.Icon, PillWidth),
        carrots = new(Goods.Carrots.Icon, PillWidth);

    public SaveCard(string icon, string nameKey, Action<SaveCard> choose)
    {
        (Name, Picture) = (nameKey, App.Art.Get("kit/card"));
        (Width, Gap, Padding) = (CardWidth, 20, new(30, 40, 30, 56));
        Add(new KitIcon(icon, 150), new Caption(nameKey, Styles.Body with { Size = 36 }) { Width = ContentWidth, Height = 46 });
        Add(level, coins, carrots);
        Add(new KitSmallButton(ButtonColour.Green, "SavesResolver.Choose", ContentWidth) { Name = $"{nameKey}.Choose", WhenClicked = () => choose(this) });
    }

    /// <summary>
    /// Starts as a new save, so Progress and Coins can be read before the first Show.
    /// </summary>
    public SaveUserData Save { get; private set; } = new();

    public ProgressData Progress => Save.progressData;

    /// <summary>
    /// Includes pending coins, the same sum that SavesConflictResolver compares.
    /// </summary>
    public int Coins => Progress.GetCurrencyWithPending(SoftCurrencyType.Coins);

    /// <summary>
    /// Keeps a reference to the save, but formats both currency amounts only once. If the save
    /// changes later, Coins follows, while the pills keep the old numbers until the next call.
    /// </summary>
    public void Show(SaveUserData save)
    {
        Save = save;
        var progress = Progress;
        level.SetText(() => Language.Get("HUD.Level", progress.HighestLevel));
        (coins.Number.Text, carrots.Number.Text) = (
            Language.FormatNumber(Coins),
            Language.FormatNumber(progress.GetCurrencyWithPending(SoftCurrencyType.Carrot))
        );
    }
}
