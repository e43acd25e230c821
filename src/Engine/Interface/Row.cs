namespace Hopreel.Engine.Interface;

/// <summary>Places its children side by side, from left to right.</summary>
public class Row(float gap = 0) : StackLayout(isVertical: false, gap);
