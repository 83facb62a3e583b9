#pragma once

#include "runtime/field_table.h"
#include "runtime/fields_fwd.h"
#include "runtime/json.h"

#include <bit>

namespace Engine {

namespace Detail {

template <class T>
T DescribedBy(void (*)(Fields<T>&));

/// Returns the offset in bytes of a member in its class. In the Itanium C++ ABI, which all our platforms use, a pointer
/// to a data member is this offset. Without this trick, each of thousands of fields would need its own accessor
/// function.
template <class T, class Member>
std::ptrdiff_t OffsetOf(Member T::* member) {
    return std::bit_cast<std::ptrdiff_t>(member);
}

template <class Base, class T>
std::ptrdiff_t OffsetOfBase() {
    return OffsetOf<T, char>(std::bit_cast<char Base::*>(std::ptrdiff_t{0}));
}

template <class FieldCodec, class Member>
void ReadMember(const Value& data, void* target, ReadContext& context) {
    FieldCodec::Read(data, *static_cast<Member*>(target), context);
}

template <class FieldCodec, class Member>
bool TryReadMemberFromJson(JsonReader& reader, void* target, ReadContext& context) {
    return FieldCodec::TryReadJson(reader, *static_cast<Member*>(target), context);
}

template <class FieldCodec, class Member>
Value WriteMember(const void* source, WriteContext& context) {
    return FieldCodec::Write(*static_cast<const Member*>(source), context);
}

} // namespace Detail

/// A type that has a public `static void Describe(Fields<T>&)`, or inherits it from a base class.
template <class T>
concept Described = requires { Detail::DescribedBy(&T::Describe); };

template <Described T>
const FieldTable& FieldsOf();

/// The list of a type's fields. It defines how the type is read from JSON and written to it, and how components of
/// scenes are filled from XML. Each type has its list in its function `Describe`, usually in its `.cpp` file. A member
/// that is missing in the data keeps its value.
///
///     void Token::Describe(Fields<Token>& fields) {
///         fields.Inherit<Item>().Add("seconds", &Token::seconds).Add<ByName>("scope", &Token::scope);
///     }
template <class T>
class Fields {
public:
    explicit Fields(FieldTable& table) : table(table) {}

    /// Adds a member. It is read and written by the `Codec` of its type, or by `Converter` if there is one.
    template <class Converter = void, class Member, class Class>
    Fields& Add(std::string_view key, Member Class::* member) {
        using FieldCodec = std::conditional_t<std::is_void_v<Converter>, Codec<Member>, Converter>;
        Field& field = AddField<Member>(key, Detail::OffsetOf<T, Member>(member));
        field.read = &Detail::ReadMember<FieldCodec, Member>;
        field.write = &Detail::WriteMember<FieldCodec, Member>;
        if constexpr (requires { &FieldCodec::TryReadJson; })
            field.tryReadJson = &Detail::TryReadMemberFromJson<FieldCodec, Member>;
        if constexpr (requires { requires FieldCodec::emptyIsAbsent; })
            field.isAbsent = [](const void* source) { return !*static_cast<const Member*>(source); };
        return *this;
    }

    /// Adds another key for a member. The member is read from this key, but never written to it.
    template <class Converter = void, class Member, class Class>
    Fields& Alias(std::string_view key, Member Class::* member) {
        Add<Converter>(key, member);
        table.fields[table.indicesByKey.At(key)].write = nullptr;
        return *this;
    }

    /// Adds a member that is accessed by a getter and a setter. These are methods of the record, or functions whose
    /// first parameter is the record.
    template <class Getter, class Setter>
    Fields& Property(std::string_view key, Getter get, Setter set) {
        using Member = std::remove_cvref_t<std::invoke_result_t<Getter, const T&>>;
        Field& field = AddField<Member>(key, 0);
        field.read = [set](const Value& data, void* record, ReadContext& context) {
            std::invoke(set, *static_cast<T*>(record), FromValue<Member>(data, context));
        };
        field.write = [get](const void* record, WriteContext& context) {
            return ToValue<Member>(std::invoke(get, *static_cast<const T*>(record)), context);
        };
        return *this;
    }

    /// Adds all fields of a base class, and its functions that run after reading.
    template <Described Base>
    Fields& Inherit() {
        table.Inherit(FieldsOf<Base>(), Detail::OffsetOfBase<Base, T>());
        return *this;
    }

    /// Adds a method that runs after the members of a record have been read.
    Fields& AfterRead(void (T::*method)()) {
        table.afterRead.push_back({0, [method](void* record) { (static_cast<T*>(record)->*method)(); }});
        return *this;
    }

    /// Lets the data decide the class of the object in a `Ref<T>`. `chooseSubclass(data, context)` looks at the data
    /// and returns a new object of `T` or of one of the `Subclasses`, into which the data is then read. It returns null
    /// if the reference shall be null. An object of one of these classes is written with the fields of its own class.
    template <class... Subclasses, class Chooser>
    Fields& ChooseAmong(Chooser chooseSubclass) {
        (table.subclasses.push_back({&typeid(Subclasses), &FieldsOf<Subclasses>}), ...);
        table.chooseSubclass = [chooseSubclass](const DictionaryRef& data, ReadContext& context) -> Ref<Object> {
            return Ref<T>(chooseSubclass(data, context));
        };
        return *this;
    }

    /// This and the next function set the functions that read and write the whole record. Use them for a type whose
    /// data does not have one member for each field. Subclasses do not inherit these functions.
    Fields& ReadWith(void (*read)(const Value& data, T& target, ReadContext& context)) {
        table.customRead = [read](const Value& data, void* record, ReadContext& context) {
            read(data, *static_cast<T*>(record), context);
        };
        return *this;
    }

    Fields& WriteWith(Value (*write)(const T& source, WriteContext& context)) {
        table.customWrite = [write](const void* record, WriteContext& context) {
            return write(*static_cast<const T*>(record), context);
        };
        return *this;
    }

private:
    template <class Member>
    Field& AddField(std::string_view key, std::ptrdiff_t offset) {
        Field& field = table.Add(key, typeid(Member), offset);
        field.canBeNull = !std::is_arithmetic_v<Member> && !std::is_enum_v<Member>;
        return field;
    }

    FieldTable& table;
};

/// Returns the field table of a type. The first call, which may come from any thread, builds the table.
template <Described T>
const FieldTable& FieldsOf() {
    static const FieldTable table = [] {
        using Describer = decltype(Detail::DescribedBy(&T::Describe));
        FieldTable result;
        Fields<T> fields(result);
        if constexpr (std::is_same_v<T, Describer>)
            T::Describe(fields);
        else
            fields.template Inherit<Describer>();
        return result;
    }();
    return table;
}

/// The codec for records that are stored by value, without a `Ref`.
template <Described T>
struct Codec<T> {
    static constexpr bool isRecord = true;

    static void Read(const Value& data, T& target, ReadContext& context) { FieldsOf<T>().Read(data, &target, context); }
    static bool TryReadJson(JsonReader& reader, T& target, ReadContext& context) {
        return FieldsOf<T>().TryReadJson(reader, &target, context);
    }
    static Value Write(const T& source, WriteContext& context) { return FieldsOf<T>().Write(&source, context); }
};

/// The codec for a `Ref`. If `T` has fields and the data describes a record, it creates a new record. Otherwise, the
/// data refers to an existing object, which `ReadContext::Resolve` finds.
template <class T>
struct Codec<Ref<T>> {
    static_assert(sizeof(T) > 0, "include the header of every type that a field refers to");
    static constexpr bool isRecord = Described<T>;

    static void Read(const Value& data, Ref<T>& target, ReadContext& context) {
        if (data.IsNull()) {
            target = nullptr;
            return;
        }
        if constexpr (Described<T>) {
            if (data.IsDictionary() || (!data.IsObject() && FieldsOf<T>().HasCustomRead())) {
                target = ReadRecord(data, context);
                return;
            }
        }
        target = context.Resolve(data, WantedType::Of<T>()).template As<T>();
    }

    static bool TryReadJson(JsonReader& reader, Ref<T>& target, ReadContext& context) {
        if constexpr (Described<T> && std::is_default_constructible_v<T>) {
            const FieldTable& table = FieldsOf<T>();
            if (reader.IsAtObject() && !table.ChoosesSubclass() && !table.HasCustomRead()) {
                const auto record = New<T>();
                target = record;
                return table.TryReadJson(reader, &*record, context);
            }
        }
        return false;
    }

    static Value Write(const Ref<T>& source, WriteContext& context) {
        if constexpr (Described<T>) {
            if (source && !context.IsShared(*source)) {
                const auto [table, record] = FindTableAndRecord(*source);
                return table->Write(record, context);
            }
        }
        return source;
    }

private:
    static Ref<T> ReadRecord(const Value& data, ReadContext& context) {
        Ref<T> result;
        if (FieldsOf<T>().ChoosesSubclass())
            result = FieldsOf<T>().ChooseSubclass(data, context).template As<T>();
        else if constexpr (std::is_default_constructible_v<T>)
            result = New<T>();
        else
            context.Fail(ShortTypeName(typeid(T)) + " cannot be made from data");
        if (result) {
            const auto [table, record] = FindTableAndRecord(*result);
            table->Read(data, const_cast<void*>(record), context);
        }
        return result;
    }

    static std::pair<const FieldTable*, const void*> FindTableAndRecord(const T& record) {
        if (const FieldTable* subclass = FieldsOf<T>().FindSubclass(typeid(record)))
            return {subclass, dynamic_cast<const void*>(&record)};
        return {&FieldsOf<T>(), &record};
    }
};

/// Converts JSON text to a `T`. If this fails, throws a `DataError` with the line and column, or with the path of the
/// value.
template <class T>
T FromJson(std::string_view text, ReadContext& context) {
    JsonReader reader(text, context.Path());
    T result{};
    Detail::ReadJson(reader, result, context);
    reader.ExpectEnd();
    return result;
}

template <class T>
T FromJson(std::string_view text, std::string root = {}) {
    ReadContext context(std::move(root));
    return FromJson<T>(text, context);
}

template <class T>
std::string ToJson(const T& source, JsonWriteOptions options = {}) {
    return Json::Write(ToValue(source), options);
}

} // namespace Engine
