namespace Hopreel.Picture;

/// <summary>All clips of a rig, one below the other, each in nine poses from its start to its end.</summary>
sealed class RigSheet : SceneObject
{
    const int Moments = 9;
    const float Step = 1 / 60f;

    public RigSheet(string name)
    {
        Anchor = Anchor.Fill;
        Add(new ScreenOverlay { Colour = Styles.Night });
        var rig = Rigs.Get(name);
        Vector2 cell = new(1080f / Moments, 1920f / rig.ClipNames.Count);
        int row = 0;
        foreach (string clip in rig.ClipNames)
        {
            row++;
            int steps = StepsOf(rig, clip);
            for (int moment = 0; moment < Moments; moment++)
            {
                var shown = Add(new Skeleton(name, clip) { X = (moment + .5f) * cell.X - 540, Y = 960 - (row - rig.Pivot.Y - .06f) * cell.Y });
                shown.ScaleX = shown.ScaleY = Math.Min(cell.X / rig.Size.X, .8f * cell.Y / rig.Size.Y);
                // Advances in small steps, because the pose of swaying bones depends on how they have moved before.
                for (int i = steps * moment / (Moments - 1); i > 0; i--)
                    shown.Player.Advance(Step);
                shown.Player.Speed = 0;
            }
        }
    }

    static int StepsOf(Rig rig, string clip)
    {
        var player = new SkeletonPlayer(rig);
        bool isOver = false;
        player.Completed += _ => isOver = true;
        player.Play(clip);
        int steps = 0;
        for (; !isOver; steps++)
            player.Advance(Step);
        return steps - 1;
    }
}
