namespace Hopreel.Engine.Interface;

/// <summary>Children below one another, from the top down.</summary>
public class Column(float gap = 0) : Line(down: true, gap);
