namespace Hopreel.Desktop;

sealed class DemoScene : SceneObject
{
    public DemoScene() => Add(new Image("world/sky"), new Image("machine/cabinet-back"));
}
