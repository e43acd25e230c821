using Hopreel.Bench;
using Hopreel.Bench.Economy;

if (args is ["economy"])
    return Month.Print() ? 0 : 1;

// Whole runs of the game are measured in processes of their own, for which RunFigures starts this program with two arguments.
if (args is [var how, var cache])
    return RunFigures.RunChild(how, cache);

List<Figure> figures =
[
    .. FrameFigures.Measure(),
    .. ListFigures.Measure(),
    .. RunFigures.Measure(),
    .. SaveFigures.Measure(),
    .. EventFigures.Measure(),
    .. ServerFigures.Measure(),
    .. TournamentFigures.Measure(),
    .. CrowdFigures.Measure(),
];
int columnWidth = figures.Max(figure => figure.Description.Length);
foreach (var figure in figures)
{
    string mark = figure.IsWithinLimit ? "  " : "! ";
    Console.WriteLine($"{mark}{figure.Description.PadRight(columnWidth)}  {figure.Value, 7:0.##} {figure.Unit, -5}  at most {figure.Max:0.##}");
}
SlotOdds.Print();
bool isFair = Month.Print();
return isFair && figures.TrueForAll(figure => figure.IsWithinLimit) ? 0 : 1;
