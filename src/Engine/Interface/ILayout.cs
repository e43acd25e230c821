namespace Hopreel.Engine.Interface;

/// <summary>An object whose children or own size must be arranged again after a change, such as a row or a label.</summary>
public interface ILayout
{
    /// <summary>Number of objects above this one in the tree. Inner layouts are arranged first, because outer ones need to know their size.</summary>
    int Depth { get; }

    void Arrange();
}
