using System.Xml;

namespace Hopreel.Common.Core.Localisation;

/// <summary>Reads the XML file with a language's texts. Each text is an element named "entry", whose first attribute is the key.</summary>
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
            // This moves the reader to the node after the entry, so no further Read is needed.
            texts[key] = Unescape(reader.ReadElementContentAsString().Trim());
            more = !reader.EOF;
        }
        return texts;
    }

    // Translation tools escape special characters once more, in addition to the XML escapes.
    static string Unescape(string text) =>
        !text.Contains('&') ? text : text.Replace("&apos;", "'").Replace("&quot;", "\"").Replace("&gt;", ">").Replace("&lt;", "<").Replace("&amp;", "&");
}
