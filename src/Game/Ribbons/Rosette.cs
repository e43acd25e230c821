namespace Hopreel.Game.Ribbons;

/// <summary>A ribbon as fairs give them for a first prize. Its colour says how far its owner has come.</summary>
sealed class Rosette : Image
{
    const int Colours = 4;
    const float IconShare = .4f, IconRise = .12f, Unearned = .35f;

    readonly KitIcon icon;

    public Rosette(float width) : base("social/rosette-1")
    {
        (Width, Height) = (width, width * Height / Width);
        Add(icon = new KitIcon("icons/stars", width * IconShare) { Y = Height * IconRise });
    }

    public void Show(Achievement achievement)
    {
        Picture = App.Art.Get($"social/rosette-{Math.Min(achievement.Step, Colours - 1) + 1}");
        icon.Picture = App.Art.Get(achievement.Icon);
        Opacity = achievement.IsCompleted ? 1 : Unearned;
    }
}
