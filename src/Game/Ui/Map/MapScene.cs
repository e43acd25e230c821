/*
 * Builds the map in one call: a Fairground with fireflies, and the booth's button hung below the
 * picture world/booth, so that it sways with that layer.
 */
using Hopreel.Engine.Motion;
using Hopreel.Game.Core.State;
using Hopreel.Game.Net.Content;
using Hopreel.Game.Ui.Visual;

namespace Hopreel.Game.Ui.Map;

/// <summary>The map: the fairground, with the slot machine's booth at its heart and a few who live there.</summary>
public static class MapScene
{
    public static SceneObject Build()
    {
        // An empty list gives a bare fairground, whereas null would make Fairground fetch the
        // layers itself.
        var ground = new Fairground(ResourceManager.GetResource<List<PlacedPicture>>("MapLayers") ?? []);
        ground.Find("world/booth")?.Add(Booth());
        var fireflies = ground.Add(Effects.Fireflies(1300, 700));
        fireflies.Y = -420;
        return ground;
    }

    static Button Booth()
    {
        var booth = new Button { Name = "Booth", Width = 460, Height = 560 };
        // Looked up at each click; without a controller or its UI, nothing happens.
        booth.Clicked += () => GameController.Instance?.GameUI?.OnSlotMachineButtonClick();
        booth.Add(
            new Label("HOPREEL", Styles.Title) { Y = 203, Width = 350, Height = 90 },
            new Image("kit/button-orange") { Y = -112, Width = 290, Height = 124 },
            new Caption("HUD.PlaySlot", Styles.Button) { Y = -104 });
        return booth;
    }
}
