/*
 * Checks FieldJson, which stores objects by their fields. Read keeps the defaults of fields that
 * the text leaves out, and ReadWhatFits also reports each unusable value with its path and goes
 * on. The fields of Record and Part start with telling values such as 5 and 7, so a test can see
 * which ones the text has set and which were left alone.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using SkiaSharp;

namespace Hopreel.Tests.Engine.Storage;

public class FieldJsonTests
{
    enum Kind
    {
        None,
        Good = 3,
    }

    struct Pair
    {
        public int type;
        public string name;
    }

    sealed class Part
    {
        public int level = 7;
        public List<int> items = [1, 2];
    }

    sealed class Record : IJsonOnDeserialized
    {
        public Kind kind = Kind.Good;
        public int count = 5;
        public string? text = null;
        public long[] times = new long[5];
        public List<Pair> pairs = [new() { type = 1, name = "é" }];
        public Part part = new();
        public Vector3 place = Vector3.Zero;
        public SKColor colour = SKColors.Red;

        [JsonInclude]
        bool hidden = true;

        [JsonIgnore]
        public int total;

        public int Twice => count * 2;
        public bool Hidden => hidden;

        /// <summary>
        /// Runs after the fields are filled. With the default count of 5 and two times in the text,
        /// total becomes 7, which proves that the call came last.
        /// </summary>
        public void OnDeserialized() => total = count + times.Length;
    }

    /// <summary>
    /// A null string is written as "", an enum as its number and a colour with its alpha first. The
    /// private field appears because of JsonInclude; the properties and the ignored total do not.
    /// </summary>
    [Fact]
    public void Fields_are_written_by_name_in_the_order_of_declaration() =>
        Assert.Equal(
            """{"kind":3,"count":5,"text":"","times":[0,0,0,0,0],"pairs":[{"type":1,"name":"é"}],"part":{"level":7,"items":[1,2]},"place":{"x":0,"y":0,"z":0},"colour":"#ffff0000","hidden":true}""",
            FieldJson.Write(new Record())
        );

    [Fact]
    public void Reading_sets_the_fields_in_the_text_and_keeps_the_defaults_of_the_others()
    {
        // Lists and arrays are replaced, not extended: items becomes [9] and times shrinks from 5
        // entries to 2. A null leaves the default list of pairs in place, and the unknown name is
        // passed over.
        var record = FieldJson.Read<Record>("""{"unknown":{"a":[1]},"times":[4,5],"part":{"items":[9]},"pairs":null,"text":"new","hidden":false}""");
        Assert.Equal((Kind.Good, 5, "new", 7, false), (record.kind, record.count, record.text, record.total, record.Hidden));
        Assert.Equal([4, 5], record.times);
        Assert.Equal(7, record.part.level);
        Assert.Equal([9], record.part.items);
        Assert.Single(record.pairs);
    }

    /// <summary>
    /// 3000000000 is too large for an int, whose limit is 2147483647. An index in a complaint
    /// counts the entries kept so far: in [1,"x",2,null] the "x" is reported at 1 and dropped, 2
    /// takes that index, and the null is reported at 2. Of two values for one name, the later one
    /// wins.
    /// </summary>
    [Theory]
    [InlineData("""{"count":"many","text":"new"}""", "count: \"many\"")]
    [InlineData("""{"count":3000000000,"text":"new"}""", "count: 3000000000")]
    [InlineData("""{"text":"new","pairs":[{"type":1},{"type":{"a":1}}],"part":[]}""", "pairs[1].type: {\"a\":1}", "part: []")]
    [InlineData("""{"text":"new","part":{"level":null,"items":[1,"x",2,null]}}""", "part.level: null", "part.items[1]: \"x\"", "part.items[2]: null")]
    [InlineData("""{"text":"new","cuont":2}""", "cuont: 2")]
    [InlineData("""{"text":"new","colour":"brown"}""", "colour: \"brown\"")]
    [InlineData("""{"text":"old","count":"many","text":"new"}""", "count: \"many\"")]
    public void Unusable_values_and_unknown_names_are_reported_and_skipped_and_the_rest_is_read(string text, params string[] complaints)
    {
        var heard = new List<string>();
        var record = FieldJson.ReadWhatFits<Record>(text, heard.Add, rejectUnknownFields: true);
        Assert.Equal(complaints, heard);
        // The fields with bad values keep their defaults, 5 and 7, while the good text beside them
        // is still read.
        Assert.Equal((5, 7, "new"), (record.count, record.part.level, record.text));
    }

    [Fact]
    public void A_wrong_value_in_a_list_is_reported_with_its_index()
    {
        var heard = new List<string>();
        // The list is the root, so the path begins with the index and has no name before it.
        FieldJson.ReadWhatFits<List<Part>>("""[{"level":1},{"level":"high"}]""", heard.Add);
        Assert.Equal(["[1].level: \"high\""], heard);
    }

    // A content bundle leaves out a row of the game's own settings with a null.
    [Fact]
    public void Nulls_in_dictionaries_and_lists_are_skipped()
    {
        // The key itself is dropped, so code that walks the dictionary does not meet a null value.
        Assert.Equal(["moon"], FieldJson.Read<Dictionary<string, Part>>("""{"city":null,"moon":{}}""").Keys);
        Assert.Single(FieldJson.Read<List<Part>>("[null,{}]"));
    }

    /// <summary>
    /// The first text is torn; the other two are valid JSON, but not objects. Here there is nothing
    /// to fill in, so even the forgiving reader has to throw.
    /// </summary>
    [Theory]
    [InlineData("{")]
    [InlineData("null")]
    [InlineData("[1]")]
    public void Text_that_is_not_a_JSON_object_is_rejected(string text) =>
        Assert.ThrowsAny<JsonException>(() => FieldJson.ReadWhatFits<Record>(text, _ => { }));
}
