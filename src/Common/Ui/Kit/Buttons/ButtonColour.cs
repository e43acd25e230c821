namespace Hopreel.Common.Ui.Kit.Buttons;

/// <summary>Green does what is said, orange is the main action, red ends something or takes it away, blue stands aside and leaves all as it is, grey is off.</summary>
public enum ButtonColour { Green, Orange, Red, Blue, Grey }
