namespace Hopreel.Game.Social.Players;

/// <summary>A funhouse mirror that distorts the face shown in it. The reflection wobbles after a tap and when the face changes.</summary>
sealed class FunMirror : Button
{
    const float FaceSide = 226,
        FaceY = 22;

    readonly Reflection reflection = new(FaceSide) { Y = FaceY };

    public FunMirror()
        : base("social/mirror")
    {
        Name = "Mirror";
        Add(reflection, new Image("social/mirror-frame"));
        Clicked += reflection.Wobble;
    }

    public void Show(string face)
    {
        reflection.Picture = App.Art.Get(face);
        reflection.Wobble();
    }

    /// <summary>The face in the mirror, rendered in horizontal strips. Each strip is stretched or squeezed by a different amount.</summary>
    sealed class Reflection(float side) : KitIcon(Faces.All[0], side)
    {
        const int Strips = 112;

        /// <summary>How much wider or narrower a strip can get while the reflection is calm, as a share of its width.</summary>
        const float CalmDistortion = .09f;

        /// <summary>How much wider or narrower a strip can get when the reflection starts to wobble, as a share of its width.</summary>
        const float WobbleDistortion = .28f;

        const float SettleSeconds = 1.6f,
            Waves = 5.5f,
            Speed = 2.4f,
            WildSpeed = 9;

        float bend = CalmDistortion,
            phase;

        public void Wobble()
        {
            this.KillTweens();
            Tweens.Value(WobbleDistortion, CalmDistortion, SettleSeconds, value => bend = value, this).Ease(Ease.OutCubic);
        }

        protected override void OnUpdate() =>
            phase += App.Clock.Delta * (Speed + (WildSpeed - Speed) * (bend - CalmDistortion) / (WobbleDistortion - CalmDistortion));

        protected override void Draw(Painter painter)
        {
            var place = Bounds;
            float height = place.Height / Strips;
            for (int strip = 0; strip < Strips; strip++)
            {
                float top = place.Top + strip * height;
                painter.Canvas.Save();
                painter.Canvas.ClipRect(new(place.Left - place.Width, top, place.Right + place.Width, top + height));
                painter.Canvas.Scale(1 + bend * MathF.Sin(phase + Waves * strip / Strips), 1, place.MidX, 0);
                Picture!.Draw(painter, place, Tint);
                painter.Canvas.Restore();
            }
        }
    }
}
