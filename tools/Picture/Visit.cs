using Hopreel.Game;
using Hopreel.Game.Core.Foundation;
using Hopreel.Game.Core.Save;
using Hopreel.Game.Guests;
using Hopreel.Game.Ui.Map;

namespace Hopreel.Picture;

/// <summary>The map of somebody who has come far enough to meet the fair's guest, with nothing else to tell him.</summary>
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
