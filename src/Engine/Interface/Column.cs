namespace Hopreel.Engine.Interface;

/// <summary>Places its children below one another, from top to bottom.</summary>
public class Column(float gap = 0) : StackLayout(isVertical: true, gap);
