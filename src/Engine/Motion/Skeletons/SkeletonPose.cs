/*
 * Rebuilds the whole pose from the rig on each call of Set: set-up values, then the clip's keys,
 * then the blend with a stored earlier pose. UpdateSlots turns the result into bone matrices,
 * sorts the slots and fills the list to draw; without a clip it works on the joints and looks as
 * they were left. Advance only collects time, which the next UpdateSlots uses up for swaying
 * bones. StartBlend has to run before the Set that shows the new clip, because Set overwrites the
 * pose to blend from.
 */
using SkiaSharp;

namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>
/// The current pose of one skeleton: the place of every bone and picture. It is the set-up pose, changed by a clip,
/// and blended with the previous pose while the clip begins.
/// </summary>
sealed class SkeletonPose
{
    readonly Rig rig;
    /// <summary>
    /// In the rig's terms: relative to the parent, y up, degrees. The second array holds the pose
    /// that a blend starts from.
    /// </summary>
    readonly Joint[] joints,
        jointsBefore;
    readonly Look[] looks,
        looksBefore;
    readonly SkeletonSway[] sways;
    /// <summary>
    /// Relative to the skeleton with y down, swaying included.
    /// </summary>
    readonly Matrix3x2[] places;
    readonly int[] drawOrder;
    readonly SkeletonSlot[] drawn;
    /// <summary>
    /// Entries of the drawn array from this index on are left over from earlier calls.
    /// </summary>
    int drawnCount;
    float blendLength,
        blendLeft,
        elapsed;
    /// <summary>
    /// While wasReset is true, the stored pose is the one from before the reset, and StorePose must
    /// not overwrite it.
    /// </summary>
    bool wasReset,
        settle = true;

    public SkeletonPose(Rig rig)
    {
        this.rig = rig;
        joints = new Joint[rig.Bones.Length];
        jointsBefore = new Joint[rig.Bones.Length];
        places = new Matrix3x2[rig.Bones.Length];
        sways = new SkeletonSway[rig.Bones.Length];
        looks = new Look[rig.Slots.Length];
        looksBefore = new Look[rig.Slots.Length];
        drawOrder = new int[rig.Slots.Length];
        drawn = new SkeletonSlot[rig.Slots.Length];
        ResetToSetupPose();
    }

    struct Joint
    {
        public Vector2 Place,
            Scale;
        public float Rotation;
    }

    struct Look
    {
        public string Picture;
        public float Opacity,
            Order;
    }

    public ReadOnlySpan<SkeletonSlot> Slots => drawn.AsSpan(0, drawnCount);

    public Vector2 BonePosition(int bone) => new(places[bone].M31, -places[bone].M32);

    public void Advance(float seconds)
    {
        elapsed += seconds;
        blendLeft = Math.Max(0, blendLeft - seconds);
        wasReset = false;
    }

    public void Reset(Dictionary<string, string>? skin)
    {
        // Has to come before the reset, so that a clip started before the next Advance can still
        // blend from the pose shown until now.
        StorePose();
        blendLeft = 0;
        ResetToSetupPose();
        UpdateSlots(skin);
    }

    /// <summary>
    /// Starts a gradual change to the pose of a new clip. The change begins at the pose that was last shown, even if the pose was reset in between.
    /// </summary>
    /// <param name="seconds">Length of the blending in seconds.</param>
    public void StartBlend(float seconds)
    {
        // In the middle of a blend this stores the mixed pose, so an interrupted blend continues
        // without a jump.
        StorePose();
        wasReset = false;
        blendLength = blendLeft = seconds;
        if (seconds <= 0)
            settle = true;
    }

    public void Set(RigClip clip, float time, Dictionary<string, string>? skin)
    {
        // Keys are offsets from the set-up pose; without this they would add up from frame to
        // frame.
        ResetToSetupPose();
        foreach (var keys in clip.Bones)
        {
            ref var joint = ref joints[keys.Bone];
            if (keys.Move != null)
                joint.Place += keys.Move.At(time);
            if (keys.X != null)
                joint.Place.X += keys.X.At(time).X;
            // A single number is kept in X, even for the vertical axis.
            if (keys.Y != null)
                joint.Place.Y += keys.Y.At(time).X;
            if (keys.Rotate != null)
                joint.Rotation += keys.Rotate.At(time).X;
            if (keys.Scale != null)
                joint.Scale *= keys.Scale.At(time);
        }
        foreach (var keys in clip.Slots)
        {
            ref var look = ref looks[keys.Slot];
            if (keys.Opacity != null)
                look.Opacity = keys.Opacity.At(time).X;
            // The last change that has begun wins, so changes must be listed by time.
            foreach (var (from, order) in keys.Orders)
                if (from <= time)
                    look.Order = order ?? keys.Slot;
            foreach (var (from, picture) in keys.Pictures)
                if (from <= time)
                    look.Picture = picture;
        }
        if (blendLeft > 0)
            Blend(Ease.InOutSine.At(1 - blendLeft / blendLength));
        UpdateSlots(skin);
    }

    /// <summary>Computes the <see cref="Slots"/>: which pictures are drawn, and where. A skin replaces some of the pictures.</summary>
    public void UpdateSlots(Dictionary<string, string>? skin)
    {
        PlaceBones();
        SortSlots();
        drawnCount = 0;
        foreach (int index in drawOrder)
        {
            ref var look = ref looks[index];
            // Only null falls back to the slot's own picture. A skin that maps to an empty name
            // hides the slot.
            string picture = skin?.GetValueOrDefault(look.Picture) ?? look.Picture;
            if (look.Opacity <= 0 || picture.Length == 0)
                continue;
            var slot = rig.Slots[index];
            // The cap matters because an easing can overshoot: an opacity of 1.1 times alpha 255
            // gives 280, too much for the byte it is drawn with.
            drawn[drawnCount++] = new()
            {
                Picture = picture,
                Matrix = ToDrawing(Matrix3x2.CreateTranslation(-slot.Pivot) * places[slot.Bone]),
                Colour = slot.Colour,
                Opacity = Math.Min(1, look.Opacity),
                Mask = slot.Mask?.Outline,
                MaskMatrix = slot.Mask == null ? default : ToDrawing(places[slot.Mask.Bone]),
            };
        }
    }

    void ResetToSetupPose()
    {
        for (int i = 0; i < joints.Length; i++)
        {
            var bone = rig.Bones[i];
            joints[i] = new()
            {
                Place = bone.Place,
                Rotation = bone.Rotation,
                Scale = bone.Scale,
            };
        }
        for (int i = 0; i < looks.Length; i++)
            looks[i] = new()
            {
                Picture = rig.Slots[i].Picture,
                Opacity = rig.Slots[i].Opacity,
                Order = i,
            };
    }

    void StorePose()
    {
        if (wasReset)
            return;
        wasReset = true;
        joints.CopyTo(jointsBefore, 0);
        looks.CopyTo(looksBefore, 0);
    }

    /// <summary>
    /// Pictures and drawing order switch at once. Rotation takes no shorter way round: halfway from
    /// 350 to 10 degrees is 180.
    /// </summary>
    void Blend(float done)
    {
        for (int i = 0; i < joints.Length; i++)
        {
            ref var joint = ref joints[i];
            ref var before = ref jointsBefore[i];
            joint.Place = Vector2.Lerp(before.Place, joint.Place, done);
            joint.Scale = Vector2.Lerp(before.Scale, joint.Scale, done);
            joint.Rotation = float.Lerp(before.Rotation, joint.Rotation, done);
        }
        for (int i = 0; i < looks.Length; i++)
            looks[i].Opacity = float.Lerp(looksBefore[i].Opacity, looks[i].Opacity, done);
    }

    void PlaceBones()
    {
        for (int i = 0; i < joints.Length; i++)
        {
            var joint = joints[i];
            var bone = rig.Bones[i];
            // From here on y points down, as on the drawing surface.
            var place =
                Matrix3x2.CreateScale(joint.Scale)
                * Matrix3x2.CreateRotation(-joint.Rotation * MathF.PI / 180)
                * Matrix3x2.CreateTranslation(joint.Place.X, -joint.Place.Y);
            // Only the joint follows the parent; the parent's rotation and scale are left out.
            if (bone.IsUpright)
                place.Translation = Vector2.Transform(place.Translation, places[bone.Parent]);
            else if (bone.Parent >= 0)
                place *= places[bone.Parent];
            // Children build on the swung place, so they swing along. The call changes the array
            // element itself, which keeps its motion for the next frame.
            places[i] = bone.SwayLength == 0 ? place : sways[i].Swing(place, bone, elapsed, settle);
        }
        // A second call within the same frame then passes 0 seconds and does not move the sways
        // again.
        elapsed = 0;
        settle = false;
    }

    // Uses an insertion sort, because the slots are nearly always in order already.
    void SortSlots()
    {
        for (int i = 0; i < drawOrder.Length; i++)
        {
            int at = i;
            // Entries before index i are already sorted, and older contents are never read. With
            // five slots, slot 1 at order 3.5 gives 0, 2, 3, 1, 4. Equal orders keep the rig's
            // sequence.
            for (; at > 0 && looks[drawOrder[at - 1]].Order > looks[i].Order; at--)
                drawOrder[at] = drawOrder[at - 1];
            drawOrder[at] = i;
        }
    }

    /// <summary>
    /// Matrix3x2 multiplies row vectors and SKMatrix column vectors, so M21 and M12 change places.
    /// </summary>
    static SKMatrix ToDrawing(Matrix3x2 place) => new(place.M11, place.M21, place.M31, place.M12, place.M22, place.M32, 0, 0, 1);
}
