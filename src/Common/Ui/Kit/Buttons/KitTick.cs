namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>A box that is ticked or not.</summary>
public sealed class KitTick() : Toggle("kit/check-box-on", "kit/check-box");
