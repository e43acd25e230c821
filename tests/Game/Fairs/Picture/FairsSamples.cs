/*
 * Prepares the game's state for two picture samples, the list of fairs and the window for a new
 * fair, before it opens each of them.
 */
using Hopreel.Common.Core.Save;
using Hopreel.Common.Core.State;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Common.Ui.Windows;
using Hopreel.Game.Fairs;
using Hopreel.Game.Guests;

namespace Hopreel.Picture;

sealed class FairsSamples : Samples
{
    protected override Dictionary<string, Action<UIBaseWindow>> Openings =>
        new()
        {
            ["FairsPopup"] = window =>
            {
                // All fairs but the last are open, and the player lacks only a few stars for that one.
                StorageController.Part<TravelData>().opened = AreaSettings.Current.Fairs.Length - 1;
                // Two stars short of the price: if the last fair needs 60, this adds 58.
                GameController.Instance.AddStars(AreaSettings.Current.Fairs[^1].starNeeded - 2, ignoreSave: true);
                // Relies on the number of opened fairs set above. Fairs without a guest in the
                // presets are skipped.
                foreach (var fair in AreaController.OpenFairs)
                    if (NPCPresetSettings.Current.TryGetValue(fair.Name, out var guest))
                        NPCController.Instance.NoteMeeting(guest);
                window.OpenWindow();
            },
            ["EpisodeUnlockPopup"] = _ =>
            {
                // Gives the window enough stars for a fair to announce.
                GameController.Instance.AddStars(100, ignoreSave: true);
                UIEpisodeUnlockPopup.Open();
            },
        };
}
