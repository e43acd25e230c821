/*
 * Turns the arguments into an immutable record, starting from the defaults and copying it with one
 * change per option, so a repeated option keeps its last value. The program reads it before it
 * locks the data folder or opens the window, and ends with the message if reading fails.
 */
using Hopreel.Common.Core.Settings;

namespace Hopreel.Desktop;

/// <summary>The options of the command line.</summary>
sealed record Options
{
    public const string Usage = """
        Hopreel, a slot game at a fairground.

          --data DIR       folder for saves, settings and the log file Log.txt
          --size WxH       size of the window, such as 540x960
          --mute           no sound
          --server URL     game server to play on with others, such as http://localhost:8730/
          --buy KEY        product that the player has chosen on a page outside the game, such as coins_postcard
          --referrer TEXT  for the first start: how the player has found the game, such as "utm_source=news&utm_medium=organic"
          --developer      turn on the developer tools, which Release builds, such as a published game, do not have
          --help           show this help

        The environment variable HOPREEL_PAYMENT_SECRET is the secret with which the social network signs payments.
        With it, the game sells as in the network's page.
        """;

    /// <summary>
    /// DoNotVerify returns the path even if the system folder does not exist yet. Without it the
    /// result would be empty, and the data would land in a folder relative to the current one.
    /// </summary>
    public string DataFolder { get; init; } =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "hopreel", "data");

    /// <summary>
    /// If null, the saved size is offered to the window, and a size changed by the player is saved
    /// at the end. A size given here is not remembered.
    /// </summary>
    public (int Width, int Height)? Size { get; init; }

    public bool Mute { get; init; }

    public string Server { get; init; } = "";

    /// <summary>
    /// Emptied by the program once the first run has taken it, so that a change of player does not
    /// offer the product again.
    /// </summary>
    public string Buy { get; init; } = "";

    public string Referrer { get; init; } = "";

    public bool Developer { get; init; }

    public bool Help { get; init; }

    /// <summary>Reads the command line. Returns false and a message if an option is unknown, or if its value is missing or not valid.</summary>
    public static bool TryRead(string[] args, out Options options, out string problem)
    {
        options = new();
        problem = "";
        for (int i = 0; i < args.Length; i++)
        {
            // Null after the last argument. A case that uses the value must also advance i, or the
            // value would be read as an option in the next pass.
            string? value = i + 1 < args.Length ? args[i + 1] : null;
            switch (args[i])
            {
                case "--help" or "-h":
                    options = options with { Help = true };
                    break;
                case "--mute":
                    options = options with { Mute = true };
                    break;
                case "--developer":
                    options = options with { Developer = true };
                    break;
                case "--data" when !string.IsNullOrEmpty(value):
                    options = options with { DataFolder = Path.GetFullPath(value) };
                    i++;
                    break;
                case "--server"
                    when value is not (null or ['-', ..])
                        && Uri.TryCreate(GeneralSettings.CompleteAddress(value), UriKind.Absolute, out var server)
                        && server.Scheme.StartsWith("http"):
                    options = options with { Server = server.AbsoluteUri };
                    i++;
                    break;
                case "--buy" when !string.IsNullOrEmpty(value):
                    options = options with { Buy = value };
                    i++;
                    break;
                case "--referrer" when !string.IsNullOrEmpty(value):
                    options = options with { Referrer = value };
                    i++;
                    break;
                case "--size" when TryReadSize(value, out var size):
                    options = options with { Size = size };
                    i++;
                    break;
                default:
                    // Also reached when the guard of a known option fails, hence the double
                    // wording. This beats an earlier --help.
                    problem = $"\"{args[i]}\" is not an option, or lacks its value; --help lists them.";
                    return false;
            }
        }
        return true;
    }

    /// <summary>Reads a width and height in the form 540x960. Both must be from 100 to 8192.</summary>
    public static bool TryReadSize(string? text, out (int Width, int Height) size)
    {
        size = default;
        if (text?.Split('x') is not [var width, var height] || !int.TryParse(width, out size.Width) || !int.TryParse(height, out size.Height))
            return false;
        // A size out of range, such as 50x960, is still in the out parameter when this returns
        // false, so callers must check the result first.
        return size is { Width: >= 100 and <= 8192, Height: >= 100 and <= 8192 };
    }
}
