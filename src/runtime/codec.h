#pragma once

#include "runtime/date_time.h"
#include "runtime/enum_names.h"
#include "runtime/hash_set.h"
#include "runtime/json_reader.h"
#include "runtime/text.h"
#include "runtime/value.h"

#include <limits>

// This file defines how basic types and containers are read from a `Value` and written to one. `runtime/fields.h` does
// the same for records.

namespace Engine {

/// The class or interface to which an object must belong. This is checked when data refers to the object, and when an
/// asset is loaded.
struct WantedType {
    const std::type_info& type;
    bool (*matches)(const Object&);

    template <class T>
    static WantedType Of() {
        return {typeid(T), [](const Object& object) { return dynamic_cast<const T*>(&object) != nullptr; }};
    }
};

/// Keeps track of the position in the data while it is read, so that errors can name the place. Subclasses change how
/// references, null items and unknown members are treated, for example when a scene is loaded.
class ReadContext {
public:
    /// Adds the key of a member or the index of an item to `Path`, for as long as this object exists. The key is not
    /// copied, so it must exist for as long as this object.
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

    /// `root` is the first part of `Path`, such as the name of the table that is being read.
    explicit ReadContext(std::string root = {}) : root(std::move(root)) {}
    virtual ~ReadContext() = default;

    /// Returns the path to the value that is being read, such as "heroes.12.rarity".
    std::string Path() const;

    /// Throws a `DataError`. Its message begins with `Path`, the place of the wrong value in the data.
    [[noreturn]] virtual void Fail(const std::string& message) const;
    [[noreturn]] void FailExpected(std::string_view expected, const Value& found) const;

    /// Called for a member that the record does not list. At that time, `Path` is the path of this member. By default,
    /// such a member is ignored.
    virtual void OnUnknownMember() {}

    /// Returns whether a null item is left out of a list of objects. By default, it is left out and a warning is
    /// logged. So one broken item does not break the code that uses the list.
    virtual bool DropsNull() const;

    /// Whether people have written the data by hand. In such data, a text may stand for a list ("a, b" or JSON) or for
    /// a dictionary (JSON).
    virtual bool IsHandWritten() const { return false; }

    /// Returns the object to which a reference in the data leads. By default, `reference` must already be an object of
    /// the wanted type, and anything else fails.
    virtual Ref<Object> Resolve(const Value& reference, const WantedType& wanted);

    /// Calls `read`, which reads a row of a list or dictionary. If it throws, a `LenientReadContext` leaves out this
    /// row. `isRecord` is false if the row is a list or dictionary.
    template <class Read>
    void ReadRow(bool isRecord, Read read) {
        // A row inside a record isn't left out by itself. Its error ends `read`, so that the whole record is left out.
        const bool mayLeaveOut = std::exchange(leavesOutRows, leavesOutRows && !isRecord);
        try {
            read();
        } catch (const std::exception& error) {
            if (!mayLeaveOut)
                throw;
            LogLeftOutRow(error);
        }
        leavesOutRows = mayLeaveOut;
    }

protected:
    /// Whether `ReadRow` leaves out a row that can't be read. False while it reads a record.
    bool leavesOutRows = false;

private:
    void LogLeftOutRow(const std::exception& error) const;

    std::string root;
    const Step* step = nullptr;
};

/// Finds the members of the JSON data for which the C++ record has no field, and collects their paths. Tests use this
/// to find missing fields and misspelt keys.
class StrictReadContext : public ReadContext {
public:
    using ReadContext::ReadContext;
    void OnUnknownMember() override { unknownMembers.push_back(Path()); }

    std::vector<std::string> unknownMembers;
};

/// Leaves out the rows that can't be read, and logs their errors, so that the other rows aren't lost. This is for the
/// server's answers. It works with `FromValue`, but not with `FromJson`.
///
/// Rows are the records in a list or dictionary, and also the dictionaries and lists of records in it. A record is left
/// out as a whole, not just the part with the error. If a product only lost one of its costs, it could be free.
class LenientReadContext : public ReadContext {
public:
    explicit LenientReadContext(std::string root = {}) : ReadContext(std::move(root)) { leavesOutRows = true; }
};

/// Decides how records are written. The code that copies scene nodes derives from it, to write references to nodes and
/// assets instead of their contents.
class WriteContext {
public:
    virtual ~WriteContext() = default;

    /// Whether the written `Value` refers to the object itself. If false, it contains a dictionary with the object's
    /// members.
    virtual bool IsShared(const Object&) const { return false; }
};

/// Converts a `Value` to a `T` and back. Specialise it for types that aren't records. A class with these two functions
/// can also be the converter of a single field:
///
///     static void Read(const Value& data, T& target, ReadContext& context);
///     static Value Write(const T& source, WriteContext& context);
///
/// Reading accepts other types where servers mix them up: the text "12" for a number, 12 for a text, 1 for true, and
/// null for an empty text or container. Use `std::optional` where null and empty mean different things.
template <class T>
struct Codec;

template <class T>
T FromValue(const Value& data, ReadContext& context) {
    T result{};
    Codec<T>::Read(data, result, context);
    return result;
}

/// Converts data to a `T`. If this fails, throws a `DataError` that names the place of the wrong value in the data,
/// such as "heroes.12.rarity". `root` is the first part of this place.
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

/// Reads a `T` directly from JSON text if its codec has a function `TryReadJson`, and this succeeds. Otherwise it first
/// converts the text to a `Value`. The direct way is faster.
template <class T>
void ReadJson(JsonReader& reader, T& target, ReadContext& context) {
    if constexpr (requires { &Codec<T>::TryReadJson; }) {
        if (Codec<T>::TryReadJson(reader, target, context))
            return;
    }
    Codec<T>::Read(reader.ReadValue(), target, context);
}

/// The initial capacity of lists and dictionaries that are read directly from text, since their size is not known in
/// advance. Most of them are short.
inline constexpr size_t usualCount = 2;

bool ReadBool(const Value& data, const ReadContext& context);
int64_t ReadSigned(const Value& data, int64_t least, int64_t greatest, const ReadContext& context);
uint64_t ReadUnsigned(const Value& data, const ReadContext& context);
double ReadReal(const Value& data, const ReadContext& context);
std::string ReadText(const Value& data, const ReadContext& context);
int32_t ReadEnum(const Value& data, const EnumNames& names, const ReadContext& context);
DateTime ReadDate(const Value& data, const ReadContext& context);
TimeSpan ReadSpan(const Value& data, const ReadContext& context);
ListRef ReadList(const Value& data, const ReadContext& context);
DictionaryRef ReadDictionary(const Value& data, const ReadContext& context);
std::string ScalarToText(const Value& scalar);

template <class T>
bool BelongsInList(const T& item, const ReadContext& context) {
    if constexpr (isRef<T>)
        return item || !context.DropsNull();
    else
        return true;
}

/// The `Write` function for types that a `Value` can hold directly.
template <class T>
struct WrittenAsIs {
    static Value Write(const T& source, WriteContext&) { return source; }
};

template <class T>
constexpr bool isRecord = requires { requires Codec<T>::isRecord; };

/// Whether the items of a list or dictionary are rows if their type is `T`; see `LenientReadContext`.
template <class T>
constexpr bool isRow = isRecord<T>;
template <class T>
constexpr bool isRow<std::optional<T>> = isRow<T>;
template <class T>
constexpr bool isRow<std::vector<T>> = isRow<T>;
template <class K, class V>
constexpr bool isRow<Dictionary<K, V>> = true;

/// Calls `read`, which reads an item of a list or dictionary. `T` is the type of the item.
template <class T, class Read>
void ReadItem(ReadContext& context, Read read) {
    if constexpr (isRow<T>)
        context.ReadRow(isRecord<T>, read);
    else
        read();
}

template <class Sequence, class Add>
void ReadItems(const Value& data, Sequence& target, ReadContext& context, Add add) {
    using Item = typename Sequence::value_type;
    target = Sequence();
    int index = 0;
    for (const Value& item : ReadList(data, context)) {
        const ReadContext::Step step(context, index++);
        ReadItem<Item>(context, [&] { add(FromValue<Item>(item, context)); });
    }
}

template <class Sequence>
struct WrittenAsList {
    static Value Write(const Sequence& source, WriteContext& context) {
        const ListRef list;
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
struct Codec<ListRef> : Detail::WrittenAsIs<ListRef> {
    static void Read(const Value& data, ListRef& target, ReadContext& context) {
        target = Detail::ReadList(data, context);
    }
};

template <>
struct Codec<DictionaryRef> : Detail::WrittenAsIs<DictionaryRef> {
    static void Read(const Value& data, DictionaryRef& target, ReadContext& context) {
        target = Detail::ReadDictionary(data, context);
    }
};

template <>
struct Codec<SharedDictionary> {
    static void Read(const Value& data, SharedDictionary& target, ReadContext& context) {
        target = Detail::ReadDictionary(data, context);
    }
    static Value Write(const SharedDictionary& source, WriteContext&) { return source.Clone(); }
};

template <>
struct Codec<std::string> : Detail::WrittenAsIs<std::string> {
    static void Read(const Value& data, std::string& target, ReadContext& context) {
        target = Detail::ReadText(data, context);
    }
    static bool TryReadJson(JsonReader& reader, std::string& target, ReadContext&) {
        return reader.TryReadText(target);
    }
};

/// The codec for numbers and `bool`. If an integer is read from a real number, the number is rounded as in
/// `RoundHalfToEven`.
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

    static bool TryReadJson(JsonReader& reader, T& target, ReadContext&) {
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

/// Enumerations are written as numbers. They can be read from any number, even if the enumeration has no such value. A
/// `NAMED_ENUM` can also be read from a name.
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

/// A converter that writes the value of a `NAMED_ENUM` as its name, or as a number if the value has no name. It is used
/// like this: `fields.Add<ByName>("kind", &Site::kind)`.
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

/// A date is written in seconds since 1970. It can also be read from an ISO 8601 text. Reading a number rounds it to
/// the millisecond.
template <>
struct Codec<DateTime> {
    static void Read(const Value& data, DateTime& target, ReadContext& context) {
        target = Detail::ReadDate(data, context);
    }
    static Value Write(const DateTime& source, WriteContext&) { return source.ToUnixSeconds(); }
};

/// A time span is written in seconds.
template <>
struct Codec<TimeSpan> {
    static void Read(const Value& data, TimeSpan& target, ReadContext& context) {
        target = Detail::ReadSpan(data, context);
    }
    static Value Write(const TimeSpan& source, WriteContext&) { return source.TotalSeconds(); }
};

/// Null is read as an empty optional. But if `T` itself can be null (a `Ref`, a `Value` or another optional), null is
/// read as an optional that contains null. An empty optional then means that the member is absent.
template <class T>
struct Codec<std::optional<T>> {
    static constexpr bool emptyIsAbsent = isOptional<T> || isRef<T> || std::is_same_v<T, Value>;
    static constexpr bool isRecord = Detail::isRecord<T>;

    static void Read(const Value& data, std::optional<T>& target, ReadContext& context) {
        if (data.IsNull() && !emptyIsAbsent)
            target.reset();
        else
            Codec<T>::Read(data, target.emplace(), context);
    }
    static bool TryReadJson(JsonReader& reader, std::optional<T>& target, ReadContext& context) {
        if (!reader.IsAtContainer())
            return false;
        Detail::ReadJson(reader, target.emplace(), context);
        return true;
    }
    static Value Write(const std::optional<T>& source, WriteContext& context) {
        return source ? ToValue(*source, context) : Value();
    }
};

/// The codec for containers that several objects share. Null is read as a null pointer.
template <class T>
struct Codec<std::shared_ptr<T>> {
    static void Read(const Value& data, std::shared_ptr<T>& target, ReadContext& context) {
        target = data.IsNull() ? nullptr : std::make_shared<T>(FromValue<T>(data, context));
    }
    static bool TryReadJson(JsonReader& reader, std::shared_ptr<T>& target, ReadContext& context) {
        if (!reader.IsAtContainer())
            return false;
        target = std::make_shared<T>();
        Detail::ReadJson(reader, *target, context);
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

    static bool TryReadJson(JsonReader& reader, std::vector<T>& target, ReadContext& context) {
        if (!reader.TryEnterArray())
            return false;
        target.clear();
        for (int index = 0; reader.NextItem(); ++index) {
            const ReadContext::Step step(context, index);
            T item{};
            Detail::ReadJson(reader, item, context);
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

/// The codec for dictionaries. The keys may be texts, integers, real numbers or enumerations. In data, each key is a
/// text.
template <class K, class V>
struct Codec<Dictionary<K, V>> {
    static void Read(const Value& data, Dictionary<K, V>& target, ReadContext& context) {
        const DictionaryRef members = Detail::ReadDictionary(data, context);
        target.Clear();
        target.Reserve(members.Count());
        for (const auto& [key, member] : members) {
            const ReadContext::Step step(context, key);
            Detail::ReadItem<V>(context, [&] { target.Set(ReadKey(key, context), FromValue<V>(member, context)); });
        }
    }

    static bool TryReadJson(JsonReader& reader, Dictionary<K, V>& target, ReadContext& context) {
        if (!reader.TryEnterObject())
            return false;
        target.Clear();
        std::string keyBuffer;
        for (std::string_view key; reader.NextMember(key, keyBuffer);) {
            const ReadContext::Step step(context, key);
            V value{};
            Detail::ReadJson(reader, value, context);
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
        const DictionaryRef members;
        for (const auto& [key, value] : source)
            members.Set(Detail::ScalarToText(ToValue(key, context)), ToValue(value, context));
        return members;
    }
};

/// The codec for references to objects in a scene. `ReadContext::Resolve` finds the object.
template <class T>
struct Codec<Handle<T>> : Detail::WrittenAsIs<Handle<T>> {
    static void Read(const Value& data, Handle<T>& target, ReadContext& context) {
        target = data.IsNull() ? nullptr : context.Resolve(data, WantedType::Of<T>()).template As<T>();
    }
};

} // namespace Engine
