#pragma once

#include "runtime/date_time.h"
#include "runtime/enum_names.h"
#include "runtime/hash_set.h"
#include "runtime/json_reader.h"
#include "runtime/text.h"
#include "runtime/value.h"

#include <limits>

// How each type is read from and written to a `Value`. Records join in through `runtime/fields.h`.

namespace Engine {

/// The class or interface that a reference in data must lead to.
struct WantedType {
    const std::type_info& type;
    bool (*matches)(const Object&);

    template <class T>
    static WantedType Of() {
        return {typeid(T), [](const Object& object) { return dynamic_cast<const T*>(&object) != nullptr; }};
    }
};

/// One reading of data: knows where it is, so that an error names its place.
/// The scene loader derives from it to resolve references.
class ReadContext {
public:
    /// Enters a member or an item for as long as it lives. The key is not copied.
    class Step {
    public:
        Step(ReadContext& context, std::string_view key) : context(context), outer(context.step), key(key) {
            context.step = this;
        }
        Step(ReadContext& context, int index) : Step(context, std::string_view()) { this->index = index; }
        Step(const Step&) = delete;
        Step& operator=(const Step&) = delete;
        ~Step() { context.step = outer; }

    private:
        friend class ReadContext;

        ReadContext& context;
        const Step* outer;
        std::string_view key;
        int index = -1;
    };

    /// `root` begins every path, such as the name of the table or the answer's member.
    explicit ReadContext(std::string root = {}) : root(std::move(root)) {}
    virtual ~ReadContext() = default;

    /// As in "heroes.12.rarity".
    std::string Path() const;

    /// Throws a `DataError` that begins with the path.
    [[noreturn]] virtual void Fail(const std::string& message) const;
    [[noreturn]] void FailExpected(std::string_view expected, const Value& found) const;

    /// Called, inside the member's step, for a member that the record does not list. Ignores it.
    virtual void OnUnknownMember() {}

    /// Whether a list of records leaves out an item that is null, and the log says so. A bad row then costs only
    /// itself.
    virtual bool DropsNull() const;

    /// In hand-written data a text may stand for a list ("a, b" or JSON) or a dictionary (JSON).
    virtual bool IsHandWritten() const { return false; }

    /// The object that a reference field is given: an object stands for itself, anything else fails.
    virtual Ref<Object> Resolve(const Value& reference, const WantedType& wanted);

private:
    std::string root;
    const Step* step = nullptr;
};

/// A reading that lists the members that no record knows, to catch misspelt keys.
class StrictReadContext : public ReadContext {
public:
    using ReadContext::ReadContext;
    void OnUnknownMember() override { unknownMembers.push_back(Path()); }

    std::vector<std::string> unknownMembers;
};

/// One writing of data. Cloning derives from it to keep shared objects as references.
class WriteContext {
public:
    virtual ~WriteContext() = default;

    /// Whether a record is written as the object itself instead of member by member.
    virtual bool IsShared(const Object&) const { return false; }
};

/// Reads and writes one type. Specialise it for a type with a form of its own; a class with the
/// same two functions can also serve a single field as its converter:
///
///     static void Read(const Value& data, T& target, ReadContext& context);
///     static Value Write(const T& source, WriteContext& context);
///
/// Reading is lenient where servers are: "12" is a number, 12 a text, 1 true, and null an empty
/// text or container. Use `std::optional` where null must be told from empty.
template <class T>
struct Codec;

template <class T>
T FromValue(const Value& data, ReadContext& context) {
    T result{};
    Codec<T>::Read(data, result, context);
    return result;
}

/// Converts data to a `T`; throws `DataError` with the path, which begins with `root`.
template <class T>
T FromValue(const Value& data, std::string root = {}) {
    ReadContext context(std::move(root));
    return FromValue<T>(data, context);
}

template <class T>
Value ToValue(const T& source, WriteContext& context) {
    return Codec<T>::Write(source, context);
}

template <class T>
Value ToValue(const T& source) {
    WriteContext context;
    return ToValue(source, context);
}

namespace Detail {

/// Reads a `T` straight from the text where its codec has a `TryStream` that can; otherwise by way
/// of a `Value`. Both ways give the same result, so streaming is only ever a short cut.
template <class T>
void Stream(JsonReader& reader, T& target, ReadContext& context) {
    if constexpr (requires { &Codec<T>::TryStream; }) {
        if (Codec<T>::TryStream(reader, target, context))
            return;
    }
    Codec<T>::Read(reader.ReadValue(), target, context);
}

/// Most lists and maps inside records are short, and the text does not tell their size in advance.
inline constexpr size_t usualCount = 2;

bool ReadBool(const Value& data, const ReadContext& context);
int64_t ReadSigned(const Value& data, int64_t least, int64_t greatest, const ReadContext& context);
uint64_t ReadUnsigned(const Value& data, const ReadContext& context);
double ReadReal(const Value& data, const ReadContext& context);
std::string ReadText(const Value& data, const ReadContext& context);
int32_t ReadEnum(const Value& data, const EnumNames& names, const ReadContext& context);
DateTime ReadDate(const Value& data, const ReadContext& context);
TimeSpan ReadSpan(const Value& data, const ReadContext& context);
ValueList ReadList(const Value& data, const ReadContext& context);
ValueDictionary ReadDictionary(const Value& data, const ReadContext& context);
std::string WriteKey(const Value& key);

template <class T>
bool BelongsInList(const T& item, const ReadContext& context) {
    if constexpr (isRef<T>)
        return item || !context.DropsNull();
    else
        return true;
}

/// The writing half for types that a `Value` holds as they are.
template <class T>
struct WrittenAsIs {
    static Value Write(const T& source, WriteContext&) { return source; }
};

template <class Sequence, class Add>
void ReadItems(const Value& data, Sequence& target, ReadContext& context, Add add) {
    target = Sequence();
    int index = 0;
    for (const Value& item : ReadList(data, context)) {
        const ReadContext::Step step(context, index++);
        add(FromValue<typename Sequence::value_type>(item, context));
    }
}

template <class Sequence>
struct WrittenAsList {
    static Value Write(const Sequence& source, WriteContext& context) {
        const ValueList list;
        for (const typename Sequence::value_type& item : source)
            list.Add(ToValue(item, context));
        return list;
    }
};

} // namespace Detail

template <>
struct Codec<Value> : Detail::WrittenAsIs<Value> {
    static void Read(const Value& data, Value& target, ReadContext&) { target = data; }
};

template <>
struct Codec<ValueList> : Detail::WrittenAsIs<ValueList> {
    static void Read(const Value& data, ValueList& target, ReadContext& context) {
        target = Detail::ReadList(data, context);
    }
};

template <>
struct Codec<ValueDictionary> : Detail::WrittenAsIs<ValueDictionary> {
    static void Read(const Value& data, ValueDictionary& target, ReadContext& context) {
        target = Detail::ReadDictionary(data, context);
    }
};

template <>
struct Codec<std::string> : Detail::WrittenAsIs<std::string> {
    static void Read(const Value& data, std::string& target, ReadContext& context) {
        target = Detail::ReadText(data, context);
    }
    static bool TryStream(JsonReader& reader, std::string& target, ReadContext&) { return reader.TryReadText(target); }
};

/// A real number read into an integer is rounded, halves to even.
template <class T>
    requires std::is_arithmetic_v<T>
struct Codec<T> : Detail::WrittenAsIs<T> {
    static void Read(const Value& data, T& target, ReadContext& context) {
        using Limits = std::numeric_limits<T>;
        if constexpr (std::is_same_v<T, bool>)
            target = Detail::ReadBool(data, context);
        else if constexpr (std::is_floating_point_v<T>)
            target = static_cast<T>(Detail::ReadReal(data, context));
        else if constexpr (std::is_unsigned_v<T> && sizeof(T) == 8)
            target = Detail::ReadUnsigned(data, context);
        else
            target = static_cast<T>(Detail::ReadSigned(data, Limits::min(), Limits::max(), context));
    }

    static bool TryStream(JsonReader& reader, T& target, ReadContext&) {
        if constexpr (std::is_integral_v<T> && std::is_signed_v<T>) {
            using Limits = std::numeric_limits<T>;
            if (int64_t number = 0; reader.TryReadInteger(Limits::min(), Limits::max(), number)) {
                target = static_cast<T>(number);
                return true;
            }
        }
        return false;
    }
};

/// Written as a number; read from any number, known or not, and a `NAMED_ENUM` also from a name.
template <class E>
    requires std::is_enum_v<E>
struct Codec<E> : Detail::WrittenAsIs<E> {
    static void Read(const Value& data, E& target, ReadContext& context) {
        if constexpr (NamedEnum<E>)
            target = static_cast<E>(Detail::ReadEnum(data, NamesOf(E()), context));
        else
            target = static_cast<E>(FromValue<std::underlying_type_t<E>>(data, context));
    }
};

/// A converter that writes a `NAMED_ENUM` as its name: `fields.Add<ByName>("kind", &Site::kind)`.
struct ByName {
    template <NamedEnum E>
    static void Read(const Value& data, E& target, ReadContext& context) {
        Codec<E>::Read(data, target, context);
    }

    template <NamedEnum E>
    static Value Write(E source, WriteContext&) {
        return IsDefined(source) ? Value(EnumName(source)) : Value(source);
    }
};

/// Seconds since 1970, to the millisecond. An ISO 8601 text is read too.
template <>
struct Codec<DateTime> {
    static void Read(const Value& data, DateTime& target, ReadContext& context) {
        target = Detail::ReadDate(data, context);
    }
    static Value Write(const DateTime& source, WriteContext&) { return source.ToUnixSeconds(); }
};

/// Seconds.
template <>
struct Codec<TimeSpan> {
    static void Read(const Value& data, TimeSpan& target, ReadContext& context) {
        target = Detail::ReadSpan(data, context);
    }
    static Value Write(const TimeSpan& source, WriteContext&) { return source.TotalSeconds(); }
};

/// Null is the empty optional. Where `T` can be null itself (a `Ref`, `Value` or another optional),
/// null goes inside instead and the empty optional means "absent", so the two stay distinct.
template <class T>
struct Codec<std::optional<T>> {
    static constexpr bool emptyIsAbsent = isOptional<T> || isRef<T> || std::is_same_v<T, Value>;

    static void Read(const Value& data, std::optional<T>& target, ReadContext& context) {
        if (data.IsNull() && !emptyIsAbsent)
            target.reset();
        else
            Codec<T>::Read(data, target.emplace(), context);
    }
    static bool TryStream(JsonReader& reader, std::optional<T>& target, ReadContext& context) {
        if (!reader.IsAtContainer())
            return false;
        Detail::Stream(reader, target.emplace(), context);
        return true;
    }
    static Value Write(const std::optional<T>& source, WriteContext& context) {
        return source ? ToValue(*source, context) : Value();
    }
};

/// For a container that several holders share.
template <class T>
struct Codec<std::shared_ptr<T>> {
    static void Read(const Value& data, std::shared_ptr<T>& target, ReadContext& context) {
        target = data.IsNull() ? nullptr : std::make_shared<T>(FromValue<T>(data, context));
    }
    static bool TryStream(JsonReader& reader, std::shared_ptr<T>& target, ReadContext& context) {
        if (!reader.IsAtContainer())
            return false;
        target = std::make_shared<T>();
        Detail::Stream(reader, *target, context);
        return true;
    }
    static Value Write(const std::shared_ptr<T>& source, WriteContext& context) {
        return source ? ToValue(*source, context) : Value();
    }
};

template <class T>
struct Codec<std::vector<T>> : Detail::WrittenAsList<std::vector<T>> {
    static void Read(const Value& data, std::vector<T>& target, ReadContext& context) {
        Detail::ReadItems(data, target, context, [&](T&& item) {
            if (Detail::BelongsInList(item, context))
                target.push_back(std::move(item));
        });
    }

    static bool TryStream(JsonReader& reader, std::vector<T>& target, ReadContext& context) {
        if (!reader.TryEnterArray())
            return false;
        target.clear();
        for (int index = 0; reader.NextItem(); ++index) {
            const ReadContext::Step step(context, index);
            T item{};
            Detail::Stream(reader, item, context);
            if (!Detail::BelongsInList(item, context))
                continue;
            if (target.empty())
                target.reserve(Detail::usualCount);
            target.push_back(std::move(item));
        }
        return true;
    }
};

template <class T>
struct Codec<HashSet<T>> : Detail::WrittenAsList<HashSet<T>> {
    static void Read(const Value& data, HashSet<T>& target, ReadContext& context) {
        Detail::ReadItems(data, target, context, [&](const T& item) { target.Add(item); });
    }
};

/// Keys are texts, integers, reals or enumerations, all written as member names.
template <class K, class V>
struct Codec<Dictionary<K, V>> {
    static void Read(const Value& data, Dictionary<K, V>& target, ReadContext& context) {
        const ValueDictionary members = Detail::ReadDictionary(data, context);
        target.Clear();
        target.Reserve(members.Count());
        for (const auto& [key, member] : members) {
            const ReadContext::Step step(context, key);
            target.Set(ReadKey(key, context), FromValue<V>(member, context));
        }
    }

    static bool TryStream(JsonReader& reader, Dictionary<K, V>& target, ReadContext& context) {
        if (!reader.TryEnterObject())
            return false;
        target.Clear();
        std::string spare;
        for (std::string_view key; reader.NextMember(key, spare);) {
            const ReadContext::Step step(context, key);
            V value{};
            Detail::Stream(reader, value, context);
            target.Reserve(Detail::usualCount);
            target.Set(ReadKey(key, context), std::move(value));
        }
        return true;
    }

    static auto ReadKey(std::string_view key, ReadContext& context) {
        if constexpr (std::is_same_v<K, std::string>) {
            return key;
        } else if constexpr (std::is_same_v<K, int32_t> || std::is_same_v<K, int64_t>) {
            const std::optional<K> number = TryParse<K>(key);
            return number ? *number : FromValue<K>(key, context);
        } else {
            return FromValue<K>(key, context);
        }
    }

    static Value Write(const Dictionary<K, V>& source, WriteContext& context) {
        const ValueDictionary members;
        for (const auto& [key, value] : source)
            members.Set(Detail::WriteKey(ToValue(key, context)), ToValue(value, context));
        return members;
    }
};

/// A reference to something in a scene; the context resolves it.
template <class T>
struct Codec<Handle<T>> : Detail::WrittenAsIs<Handle<T>> {
    static void Read(const Value& data, Handle<T>& target, ReadContext& context) {
        target = data.IsNull() ? nullptr : context.Resolve(data, WantedType::Of<T>()).template As<T>();
    }
};

} // namespace Engine
