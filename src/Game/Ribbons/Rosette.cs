namespace Hopreel.Game.Ribbons;

/// <summary>Picture of a ribbon, which stands for achievements. The colour shows which step the player has reached: the last one is always gold.</summary>
sealed class Rosette : Image
{
    const int Colours = 4;
    const float IconShare = .4f,
        IconRise = .12f,
        UnearnedOpacity = .35f;

    readonly KitIcon icon;

    public Rosette(float width)
        : base("social/rosette-1")
    {
        (Width, Height) = (width, width * Height / Width);
        Add(icon = new KitIcon("icons/stars", width * IconShare) { Y = Height * IconRise });
    }

    public void Show(Achievement achievement)
    {
        Picture = App.Art.Get($"social/rosette-{Math.Max(Colours - achievement.LaterStepCount, 1)}");
        icon.Picture = App.Art.Get(achievement.Icon);
        Opacity = achievement.IsCompleted ? 1 : UnearnedOpacity;
    }
}
