namespace Hopreel.Engine.Interface;

/// <summary>Places its children by a rule: a row, a column, a grid.</summary>
public interface ILayout
{
    /// <summary>How many objects are above it; inner layouts are arranged first, since outer ones need their size.</summary>
    int Depth { get; }

    void Arrange();
}
