#pragma once

#include "runtime/field_table.h"
#include "runtime/fields_fwd.h"
#include "runtime/json.h"

#include <bit>

namespace Engine {

namespace Detail {

template <class T>
T DescribedBy(void (*)(Fields<T>&));

/// Under the Itanium C++ ABI, which every platform we build for follows, a pointer to a data
/// member is its offset. Using that spares an accessor function for each of thousands of fields.
template <class T, class Member>
std::ptrdiff_t OffsetOf(Member T::* member) {
    return std::bit_cast<std::ptrdiff_t>(member);
}

template <class Base, class T>
std::ptrdiff_t OffsetOfBase() {
    return OffsetOf<T, char>(std::bit_cast<char Base::*>(std::ptrdiff_t{0}));
}

template <class Chosen, class Member>
void ReadMember(const Value& data, void* target, ReadContext& context) {
    Chosen::Read(data, *static_cast<Member*>(target), context);
}

template <class Chosen, class Member>
bool TryStreamMember(JsonReader& reader, void* target, ReadContext& context) {
    return Chosen::TryStream(reader, *static_cast<Member*>(target), context);
}

template <class Chosen, class Member>
Value WriteMember(const void* source, WriteContext& context) {
    return Chosen::Write(*static_cast<const Member*>(source), context);
}

} // namespace Detail

/// A type with a public `static void Describe(Fields<T>&)`, its own or a base's.
template <class T>
concept Described = requires { Detail::DescribedBy(&T::Describe); };

template <Described T>
const FieldTable& FieldsOf();

/// A type lists its fields once, in its `.cpp`. The list reads and writes JSON and fills
/// components from XML. A member that the data leaves out keeps its default.
///
///     void Token::Describe(Fields<Token>& fields) {
///         fields.Inherit<Item>().Add("seconds", &Token::seconds).Add<ByName>("scope", &Token::scope);
///     }
template <class T>
class Fields {
public:
    explicit Fields(FieldTable& table) : table(table) {}

    /// A member, read and written by its type's `Codec`, or by `Converter` when one is given.
    template <class Converter = void, class Member, class Class>
    Fields& Add(std::string_view key, Member Class::* member) {
        using Chosen = std::conditional_t<std::is_void_v<Converter>, Codec<Member>, Converter>;
        Field& field = AddField<Member>(key, Detail::OffsetOf<T, Member>(member));
        field.read = &Detail::ReadMember<Chosen, Member>;
        field.write = &Detail::WriteMember<Chosen, Member>;
        if constexpr (requires { &Chosen::TryStream; })
            field.tryStream = &Detail::TryStreamMember<Chosen, Member>;
        if constexpr (requires { requires Chosen::emptyIsAbsent; })
            field.isAbsent = [](const void* source) { return !*static_cast<const Member*>(source); };
        return *this;
    }

    /// A further key for a member, which is read but never written.
    template <class Converter = void, class Member, class Class>
    Fields& Alias(std::string_view key, Member Class::* member) {
        Add<Converter>(key, member);
        table.fields[table.positions.At(key)].write = nullptr;
        return *this;
    }

    /// A member behind a getter and a setter: methods, or functions that take the record first.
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

    /// The fields and after-read steps of a base class.
    template <Described Base>
    Fields& Inherit() {
        table.Inherit(FieldsOf<Base>(), Detail::OffsetOfBase<Base, T>());
        return *this;
    }

    /// Runs once a record's members have been read.
    Fields& AfterRead(void (T::*method)()) {
        table.afterRead.push_back({0, [method](void* record) { (static_cast<T*>(record)->*method)(); }});
        return *this;
    }

    /// Makes `Ref<T>` polymorphic. `choose(data, context)` looks at the data and returns a new,
    /// empty `T` or one of `Subclasses`, or null for a null record. Each is written with its own fields.
    template <class... Subclasses, class Chooser>
    Fields& ChooseAmong(Chooser choose) {
        (table.subclasses.push_back({&typeid(Subclasses), &FieldsOf<Subclasses>}), ...);
        table.choose = [choose](const ValueDictionary& data, ReadContext& context) -> Ref<Object> {
            return Ref<T>(choose(data, context));
        };
        return *this;
    }

    /// For a type whose form is not one member per field. Not inherited.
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

/// Built on first use, on any thread.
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

/// A record held by value.
template <Described T>
struct Codec<T> {
    static void Read(const Value& data, T& target, ReadContext& context) { FieldsOf<T>().Read(data, &target, context); }
    static bool TryStream(JsonReader& reader, T& target, ReadContext& context) {
        return FieldsOf<T>().TryStream(reader, &target, context);
    }
    static Value Write(const T& source, WriteContext& context) { return FieldsOf<T>().Write(&source, context); }
};

/// A new record made from the data, or, for a type without fields, a reference that the context resolves.
template <class T>
struct Codec<Ref<T>> {
    static_assert(sizeof(T) > 0, "include the header of every type that a field refers to");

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

    static bool TryStream(JsonReader& reader, Ref<T>& target, ReadContext& context) {
        if constexpr (Described<T> && std::is_default_constructible_v<T>) {
            const FieldTable& table = FieldsOf<T>();
            if (reader.IsAtObject() && !table.ChoosesSubclass() && !table.HasCustomRead()) {
                const auto record = New<T>();
                target = record;
                return table.TryStream(reader, &*record, context);
            }
        }
        return false;
    }

    static Value Write(const Ref<T>& source, WriteContext& context) {
        if constexpr (Described<T>) {
            if (source && !context.IsShared(*source)) {
                const auto [table, record] = Locate(*source);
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
            const auto [table, record] = Locate(*result);
            table->Read(data, const_cast<void*>(record), context);
        }
        return result;
    }

    static std::pair<const FieldTable*, const void*> Locate(const T& record) {
        if (const FieldTable* subclass = FieldsOf<T>().FindSubclass(typeid(record)))
            return {subclass, dynamic_cast<const void*>(&record)};
        return {&FieldsOf<T>(), &record};
    }
};

/// JSON text to a `T`. Throws `DataError` with the line and column, or with the path.
template <class T>
T FromJson(std::string_view text, ReadContext& context) {
    JsonReader reader(text, context.Path());
    T result{};
    Detail::Stream(reader, result, context);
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
