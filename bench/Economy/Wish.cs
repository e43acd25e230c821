namespace Hopreel.Bench.Economy;

/// <summary>What a player spends pocket money on.</summary>
enum Wish
{
    Nothing,
    Carrots,
    Ticket,
}
