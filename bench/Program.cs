using Hopreel.Bench;
using Hopreel.Game.Slot;

SaveFigures.Print();
SlotFigures.Print();
