using Hopreel.Bench;

SaveFigures.Print();
