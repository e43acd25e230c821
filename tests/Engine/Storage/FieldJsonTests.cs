using System.Numerics;
using System.Text.Json.Serialization;
using Hopreel.Engine.Storage;

namespace Hopreel.Tests.Engine.Storage;

public class FieldJsonTests
{
    enum Kind { None, Good = 3 }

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
        public string? text;
        public long[] times = new long[5];
        public List<Pair> pairs = [new() { type = 1, name = "é" }];
        public Part part = new();
        public Vector3 place = Vector3.Zero;
        [JsonInclude] bool hidden = true;
        [JsonIgnore] public int total;

        public int Twice => count * 2;
        public bool Hidden => hidden;

        public void OnDeserialized() => total = count + times.Length;
    }

    [Fact]
    public void Fields_are_written_by_name_in_their_order() => Assert.Equal(
        """{"kind":3,"count":5,"text":"","times":[0,0,0,0,0],"pairs":[{"type":1,"name":"é"}],"part":{"level":7,"items":[1,2]},"place":{"x":0,"y":0,"z":0},"hidden":true}""",
        FieldJson.Write(new Record()));

    [Fact]
    public void Reading_overwrites_what_the_text_has_and_keeps_the_rest()
    {
        var record = FieldJson.Read<Record>(
            """{"unknown":{"a":[1]},"times":[4,5],"part":{"items":[9]},"pairs":null,"text":"new","hidden":false}""");
        Assert.Equal((Kind.Good, 5, "new", 7, false), (record.kind, record.count, record.text, record.total, record.Hidden));
        Assert.Equal([4, 5], record.times);
        Assert.Equal(7, record.part.level);
        Assert.Equal([9], record.part.items);
        Assert.Single(record.pairs);
    }

    [Fact]
    public void An_existing_object_is_overwritten_in_place()
    {
        var record = new Record { count = 12, text = "kept" };
        FieldJson.Overwrite("""{"kind":0,"part":{"level":1}}""", record);
        Assert.Equal((Kind.None, 12, "kept", 1), (record.kind, record.count, record.text, record.part.level));
    }
}
