using System.Collections;
using System.Reflection;
using System.Runtime.Loader;
using Hopreel.Game;
using Hopreel.Phone;

namespace Hopreel.Tests.Game;

public sealed class StaticFieldTests
{
    const BindingFlags Declared = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Fields that change, but contain nothing of a player.</summary>
    static readonly string[] allowed = ["PerRunSlots.count", "GameController.<Managers>k__BackingField", "SavePart.<All>k__BackingField", "StringCipher.keys"];

    /// <summary>Signing in starts another player's run in the same process. What other static fields remember would pass from one player to the next.</summary>
    [Fact]
    public void Static_fields_that_change_belong_to_the_run()
    {
        // Loads the program once more, because other tests may have filled its collections.
        var program = new AssemblyLoadContext(null);
        Type[] types =
        [
            .. ((Type[])[typeof(App), typeof(Device), typeof(Feature), typeof(HopreelGame)])
                .Select(type => program.LoadFromAssemblyPath(type.Assembly.Location))
                .ToArray()
                .SelectMany(assembly => assembly.GetTypes()),
        ];
        Assert.Empty(
            types
                .Where(type => !type.ContainsGenericParameters && !type.Name.StartsWith('<'))
                .SelectMany(type => type.GetFields(BindingFlags.Static | Declared))
                .Where(field => !field.IsDefined(typeof(ThreadStaticAttribute)))
                .Where(field => CanChange(field, null) || (field.GetValue(null) is { } value && types.Contains(value.GetType()) && HasState(value)))
                .Select(field => $"{field.DeclaringType!.Name}.{field.Name}")
                .Except(allowed)
        );
    }

    static bool HasState(object value) =>
        value.GetType() is { IsClass: true } type
        && type.GetFields(BindingFlags.Instance | Declared).Any(field => !IsParameter(field) && CanChange(field, value));

    // A collection that is empty at the start is there to be filled. Others are tables.
    static bool CanChange(FieldInfo field, object? owner) =>
        !field.IsLiteral && (!field.IsInitOnly || (field.GetValue(owner) is IEnumerable items and not (Array or string) && !items.Cast<object>().Any()));

    // Whether the field contains a parameter of the primary constructor.
    static bool IsParameter(FieldInfo field) => field.Name.EndsWith(">P", StringComparison.Ordinal);
}
