namespace Hopreel.Common.Ui.Rewards;

/// <summary>A ribbon that opens over a reward, with a fitting text.</summary>
public sealed class SkeletalTitle : Skeleton
{
    public enum TitleType
    {
        None = -1,
        Congratulaions,
        Rewards,
        PassCongratulaions,
    }

    /// <summary>Seconds until the first letter of the text appears.</summary>
    const float WordsDelay = .32f;

    /// <summary>Seconds from one letter to the next.</summary>
    const float LetterGap = .03f;

    readonly Caption words = new("", Styles.Title with { Size = 88 }) { Width = 600, Height = 100 };

    public SkeletalTitle()
        : base("title") => Add(words);

    public TitleType skeletalTitleType { get; private set; } = TitleType.None;

    /// <summary>Sets the look and the text of the ribbon, and hides it until <see cref="RunTitleSkeletal"/> is called.</summary>
    public void SetData(TitleType titleType)
    {
        skeletalTitleType = titleType;
        SetData(Language.Get($"SkeletalTitle.{titleType}"), titleType == TitleType.Rewards ? "win" : "congratulations");
    }

    /// <inheritdoc cref="SetData(TitleType)"/>
    public void SetData(string text, string skin)
    {
        (words.Text, Player.Skin, Active) = (text, skin, false);
    }

    public void RunTitleSkeletal(Action? callbackAfterAnim = null, string? sound = "chestappear")
    {
        Active = true;
        words.ShowLetters(LetterGap).Delay(WordsDelay);
        UIAnimationAssistant.ShowSkeletalAnimationWithIndex(this, [new("popup", callbackAfterAnim), new("idle")], setupPoseflag: true);
        if (sound != null)
            AudioManager.PlayUISound(sound);
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        words.LocalPosition = Player.BonePosition("text");
    }
}
