using System.Xml;

namespace Hopreel.Common.Core.Localisation;

/// <summary>Reads a language's texts: elements named entry, whose first attribute is the key.</summary>
static class LanguageText
{
    public static Dictionary<string, string> Read(Stream xml)
    {
        var texts = new Dictionary<string, string>();
        var settings = new XmlReaderSettings { DtdProcessing = DtdProcessing.Prohibit, XmlResolver = null };
        using var reader = XmlReader.Create(xml, settings);
        bool more = reader.Read();
        while (more)
        {
            if (reader is not { NodeType: XmlNodeType.Element, Name: "entry" })
            {
                more = reader.Read();
                continue;
            }
            string key = reader.MoveToFirstAttribute() ? reader.Value : "";
            reader.MoveToElement();
            // Leaves the reader on what follows the entry.
            texts[key] = Unescape(reader.ReadElementContentAsString().Trim());
            more = !reader.EOF;
        }
        return texts;
    }

    // Translators' tools escape once more than the file does.
    static string Unescape(string text) => !text.Contains('&') ? text : text
        .Replace("&apos;", "'").Replace("&quot;", "\"").Replace("&gt;", ">").Replace("&lt;", "<").Replace("&amp;", "&");
}
