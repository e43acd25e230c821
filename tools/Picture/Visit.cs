using Hopreel.Common;
using Hopreel.Common.Core.Foundation;
using Hopreel.Common.Core.Save;
using Hopreel.Game;
using Hopreel.Game.Guests;

namespace Hopreel.Picture;

/// <summary>The map of a player whose level is high enough for the fair's guest to appear, without tooltips.</summary>
sealed class Visit(Action travel) : SceneObject
{
    protected override void OnCreate()
    {
        HopreelGame.StartOnMap();
        MapParts.All = MapParts.All with { Tooltips = [] };
        App.After(.5f, () =>
        {
            var progress = StorageController.Progress;
            (progress.HighestLevel, progress.Spin) = (NPCPresetSettings.Current.Values.Max(guest => guest.availableMatch3Level), 100);
            travel();
            App.Scenes.Load(SceneNames.Map);
        });
    }
}
