using Hopreel.Bench;

// A start is measured in a process of its own: this program again, told to open the first scene.
if (args is [StartFigures.ChildWord, var cache]) return StartFigures.RunChild(cache);

List<Figure> figures =
[
    .. FrameFigures.Measure(),
    .. StartFigures.Measure(),
    .. SaveFigures.Measure(),
];
int wide = figures.Max(figure => figure.What.Length);
foreach (var figure in figures)
    Console.WriteLine($"{(figure.Holds ? "  " : "! ")}{figure.What.PadRight(wide)}  {figure.Value,7:0.##} {figure.Unit,-5}  at most {figure.Bar:0.##}");
SlotOdds.Print();
Economy.Print();
return figures.TrueForAll(figure => figure.Holds) ? 0 : 1;
