namespace Hopreel.Common.Core.State;

/// <summary>A value before and after a change.</summary>
public readonly record struct ValueChangedArgs<T>(T Old, T New);
