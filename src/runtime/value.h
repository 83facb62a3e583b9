#pragma once

#include "runtime/callback.h"
#include "runtime/dictionary.h"

#include <iosfwd>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Value;
class ListRef;
class DictionaryRef;

enum class ValueKind : uint8_t {
    Null,
    Bool,
    Int32,
    Int64,
    UInt64,
    Float,
    Double,
    Text,
    List,
    Dictionary,
    Callback,
    Object,
    Struct,
};

namespace Detail {

template <class T>
inline constexpr bool isVector = false;
template <class T>
inline constexpr bool isVector<std::vector<T>> = true;

template <class T>
concept TextLike = std::is_convertible_v<const T&, std::string_view> || std::is_convertible_v<const T&, std::string>;

/// Small structs, such as colours, coordinates and dates. They convert to a `Value` implicitly.
template <class T>
concept SmallStruct = std::is_class_v<T> && !std::is_same_v<T, Value> && !std::is_same_v<T, std::nullopt_t> &&
                      !isOptional<T> && std::is_trivially_copyable_v<T> && !TextLike<T>;

/// An object that contains a copy of a struct or callback, so that a `Value` can refer to it.
template <class T>
class Box final : public Object {
public:
    explicit Box(T content) : content(std::move(content)) {}

    std::string ToString() const override {
        if constexpr (requires { content.ToString(); })
            return content.ToString();
        else
            return TypeName(typeid(T));
    }

    bool Equals(const Object& other) const override {
        const auto* box = dynamic_cast<const Box*>(&other);
        if constexpr (SmallStruct<T> || std::is_base_of_v<AnyCallback, T>) {
            if constexpr (requires { content == content; })
                return box && content == box->content;
        }
        return box == this;
    }

    int32_t GetHashCode() const override {
        if constexpr (requires { content.GetHashCode(); })
            return content.GetHashCode();
        else
            return 0;
    }

    const T content;
};

} // namespace Detail

/// A value of any type. It is used for JSON, the parameters of calls, widget data and the arguments of views.
///
/// Copies of a `Value` share its list, dictionary or object. An enumeration is stored as its number, an empty optional
/// or a null reference as null, and a vector as a new list.
class Value {
public:
    Value() {}
    Value(std::nullptr_t) {}
    Value(std::nullopt_t) {}
    Value(const char* text) : Value(std::string(text)) {}
    Value(std::string text) : kind(ValueKind::Text), text(std::move(text)) {}
    Value(ListRef list);
    Value(DictionaryRef dictionary);

    template <class T>
        requires std::is_arithmetic_v<T> || std::is_enum_v<T>
    Value(T number) {
        if constexpr (std::is_enum_v<T>)
            *this = static_cast<std::underlying_type_t<T>>(number);
        else if constexpr (std::is_same_v<T, bool>)
            kind = ValueKind::Bool, integer = number;
        else if constexpr (std::is_floating_point_v<T>)
            kind = std::is_same_v<T, float> ? ValueKind::Float : ValueKind::Double, real = number;
        else if constexpr (sizeof(T) < 4 || std::is_same_v<T, int32_t>)
            kind = ValueKind::Int32, integer = number;
        else if constexpr (sizeof(T) == 4 || std::is_signed_v<T>)
            kind = ValueKind::Int64, integer = number;
        else
            kind = ValueKind::UInt64, integer = static_cast<int64_t>(number);
    }

    template <class T>
        requires std::is_class_v<T> && (!std::is_same_v<T, Value>) && Detail::TextLike<T>
    Value(const T& text) : Value(std::string(text)) {}

    template <class T, bool isWeak>
    Value(const Detail::Pointer<T, isWeak>& object) : Value(ValueKind::Object, object.GetObject()) {}

    template <std::derived_from<Object> T>
    Value(T* object) : Value(ValueKind::Object, const_cast<std::remove_const_t<T>*>(object)) {}

    template <class Signature>
    Value(const Callback<Signature>& callback)
        : Value(ValueKind::Callback, callback ? New<Detail::Box<Callback<Signature>>>(callback) : nullptr) {}

    template <class T>
    Value(const std::optional<T>& optional) : Value(optional ? Value(*optional) : Value()) {}

    template <class T>
    Value(const std::vector<T>& items);

    template <Detail::SmallStruct T>
    Value(const T& content) : Value(Box(content)) {}

    /// Stores a copy of a value whose type does not convert to `Value` implicitly. `As<T>()` returns the copy.
    template <class T>
    static Value Box(T content) {
        return Value(ValueKind::Struct, New<Detail::Box<T>>(std::move(content)));
    }

    Value(const Value& other);
    Value(Value&& other) noexcept { TakeFrom(other); }
    /// Takes `other` by value, so that `data["a"] = data["b"]` works even if adding "a" moves the other entries in
    /// memory.
    Value& operator=(Value other) noexcept;
    ~Value() {
        if (kind >= ValueKind::Text)
            Reset();
    }

    /// Returns a null value that always exists. Functions that return a reference can return it.
    static const Value& Null();

    ValueKind Kind() const { return kind; }
    /// Returns the kind in the words of error messages, such as "a number" or "a list".
    std::string KindName() const;

    bool IsNull() const { return kind == ValueKind::Null; }
    bool IsBool() const { return kind == ValueKind::Bool; }
    bool IsInteger() const { return kind >= ValueKind::Int32 && kind <= ValueKind::UInt64; }
    bool IsReal() const { return kind == ValueKind::Float || kind == ValueKind::Double; }
    bool IsNumber() const { return IsInteger() || IsReal(); }
    bool IsText() const { return kind == ValueKind::Text; }
    bool IsList() const { return kind == ValueKind::List; }
    bool IsDictionary() const { return kind == ValueKind::Dictionary; }
    bool IsObject() const { return kind == ValueKind::Object; }

    /// Returns the value as a `T`, or an empty optional if it is not a `T`. Numbers convert to other types of number,
    /// but to an integer only if nothing is lost. Null converts to a null reference, a callback that is not set or an
    /// empty optional.
    template <class T>
    std::optional<T> TryAs() const;

    /// Like `TryAs`, but throws `InvalidCastError` if the value is not a `T`.
    template <class T>
    T As() const {
        std::optional<T> result = TryAs<T>();
        if (!result)
            ThrowNotA(typeid(T));
        return std::move(*result);
    }

    /// Like `TryAs`, but returns `fallback` if the value is not a `T`.
    template <class T>
    T AsOr(T fallback) const {
        std::optional<T> result = TryAs<T>();
        return result ? std::move(*result) : std::move(fallback);
    }
    /// Like `TryAs`, but returns a default value, such as 0 or an empty list, if the value is not a `T`.
    template <class T>
    T AsOrDefault() const {
        return AsOr(T());
    }

    /// Whether the value converts to a `T` and is not null.
    template <class T>
    bool Is() const {
        return !IsNull() && TryAs<T>().has_value();
    }

    /// This and the next two functions throw `InvalidCastError` if the value is of another kind.
    const std::string& AsText() const;
    ListRef AsList() const;
    DictionaryRef AsDictionary() const;

    /// Returns a member of a dictionary. Returns null if the member is missing or this value is no dictionary, so calls
    /// can be chained.
    const Value& Get(std::string_view key) const;

    /// Returns a copy that shares no list or dictionary with this value.
    Value DeepClone() const;

    /// Converts the value to text. Null becomes an empty text, a `bool` becomes "True" or "False", and a list or
    /// dictionary becomes JSON.
    std::string ToString() const;

    /// Compares the contents. Numbers of different types can be equal, and so can dictionaries in a different order.
    /// Objects are compared with `Equals`.
    bool operator==(const Value& other) const;
    int32_t GetHashCode() const;

private:
    using ListStorage = std::shared_ptr<std::vector<Value>>;
    using DictionaryStorage = std::shared_ptr<Dictionary<std::string, Value>>;

    Value(ValueKind kindUnlessNull, Ref<Object> target);

    void TakeFrom(Value& other) noexcept;
    void Reset() noexcept;
    std::optional<int64_t> TryAsInt64() const;
    std::optional<uint64_t> TryAsUInt64() const;
    std::optional<double> TryAsDouble() const;
    [[noreturn]] void ThrowNotA(const std::type_info& wanted) const;

    template <class T>
    std::optional<T> TryAsNumber() const;
    template <class T>
    std::optional<T> TryAsVector() const;

    ValueKind kind = ValueKind::Null;
    union {
        int64_t integer = 0;
        double real;
        std::string text;
        ListStorage list;
        DictionaryStorage dictionary;
        Ref<Object> object;
    };
};

/// A list of values. Copies share the same items, so a change in one copy is visible in all. `Clone` returns a separate
/// list.
class ListRef {
public:
    using value_type = Value;
    using iterator = std::vector<Value>::iterator;
    using const_iterator = iterator;

    ListRef();
    ListRef(std::initializer_list<Value> values);
    explicit ListRef(std::vector<Value> values);
    // A list can be copied but not moved. After a move, the old `ListRef` would have no items to refer to, and using
    // it would crash.
    ListRef(const ListRef&) = default;
    ListRef& operator=(const ListRef&) = default;

    int Count() const { return static_cast<int>(items->size()); }
    bool IsEmpty() const { return items->empty(); }

    /// Returns an item. This function, `Insert` and `RemoveAt` throw `ArgumentOutOfRangeError` if the index is outside
    /// the list.
    Value& operator[](int index) const;
    /// Returns an item, or null if the index is outside the list.
    const Value& Get(int index) const;

    void Add(Value value) const;
    void Insert(int index, Value value) const;
    void RemoveAt(int index) const;
    void Clear() const;

    ListRef Clone() const { return ListRef(*items); }
    bool IsSameAs(const ListRef& other) const { return items == other.items; }
    bool operator==(const ListRef& other) const;

    /// Returns the vector in which the items are stored, for use with algorithms.
    std::vector<Value>& Items() const { return *items; }
    iterator begin() const { return items->begin(); }
    iterator end() const { return items->end(); }

private:
    friend class Value;
    struct Share {};
    ListRef(Share, std::shared_ptr<std::vector<Value>> items) : items(std::move(items)) {}

    std::shared_ptr<std::vector<Value>> items;
};

/// A dictionary with texts as keys, in the order of insertion:
///
///     DictionaryRef data{{"item_id", id}, {"new_name", name}};
///
/// Copies share the same entries, so a change in one copy is visible in all. `Clone` returns a separate dictionary.
class DictionaryRef {
public:
    using Storage = Dictionary<std::string, Value>;
    using value_type = Storage::Entry;
    using iterator = Storage::iterator;
    using const_iterator = iterator;

    DictionaryRef();
    DictionaryRef(std::initializer_list<Storage::Entry> members);
    // A dictionary can be copied but not moved. After a move, the old `DictionaryRef` would have no entries to refer
    // to, and using it would crash.
    DictionaryRef(const DictionaryRef&) = default;
    DictionaryRef& operator=(const DictionaryRef&) = default;

    int Count() const { return entries->Count(); }
    bool IsEmpty() const { return entries->IsEmpty(); }
    bool Contains(std::string_view key) const { return Find(key) != nullptr; }

    /// Returns a pointer to a member's value, or a null pointer if the member is missing. So it distinguishes a missing
    /// member from one that is null.
    Value* Find(std::string_view key) const;
    /// Returns a member's value, or null if the member is missing.
    const Value& Get(std::string_view key) const;
    /// Returns a member's value. Throws `KeyNotFoundError` if the member is missing.
    Value& At(std::string_view key) const;
    /// Returns a member's value, and adds the member first if it is missing. Use it only for writing.
    Value& operator[](std::string_view key) const;

    void Set(std::string_view key, Value value) const;
    /// Adds a member. Throws `ArgumentError` if it already exists.
    void Add(std::string_view key, Value value) const;
    bool Remove(std::string_view key) const;
    void Clear() const;

    std::vector<std::string> Keys() const;
    DictionaryRef Clone() const;
    bool IsSameAs(const DictionaryRef& other) const { return entries == other.entries; }
    bool operator==(const DictionaryRef& other) const;

    /// Returns the dictionary in which the entries are stored, for use with algorithms.
    Storage& Entries() const { return *entries; }
    iterator begin() const { return entries->begin(); }
    iterator end() const { return entries->end(); }

private:
    friend class Value;
    struct Share {};
    DictionaryRef(Share, std::shared_ptr<Storage> entries) : entries(std::move(entries)) {}

    std::shared_ptr<Storage> entries;
};

/// A read-only dictionary inside a `SharedRecord`, which other threads also read. The compiler doesn't prevent changes
/// to the lists and dictionaries that it contains. So change only a `Clone`.
class SharedDictionary {
public:
    using value_type = DictionaryRef::value_type;

    SharedDictionary() = default;
    SharedDictionary(const DictionaryRef& values) : values(values) {}
    SharedDictionary(std::initializer_list<value_type> members) : values(members) {}

    int Count() const { return values.Count(); }
    bool Contains(std::string_view key) const { return values.Contains(key); }
    /// Returns null if the key is absent.
    const Value& Get(std::string_view key) const { return values.Get(key); }
    auto begin() const { return std::as_const(values.Entries()).begin(); }
    auto end() const { return std::as_const(values.Entries()).end(); }
    bool IsSameAs(const SharedDictionary& other) const { return values.IsSameAs(other.values); }

    /// Returns a deep copy, which can be changed.
    DictionaryRef Clone() const { return Value(values).DeepClone().AsDictionary(); }
    /// Writes deep copies of all entries into `target`.
    void CopyTo(const DictionaryRef& target) const {
        for (const auto& [key, value] : *this)
            target.Set(key, value.DeepClone());
    }

private:
    DictionaryRef values;
};

/// Defines how GoogleTest prints a value when a test fails.
void PrintTo(const Value& value, std::ostream* stream);

template <class T>
Value::Value(const std::vector<T>& items) : Value(ListRef()) {
    for (const auto& item : items)
        list->push_back(Value(item));
}

template <class T>
std::optional<T> Value::TryAs() const {
    using Result = std::optional<T>;
    if constexpr (std::is_same_v<T, Value>) {
        return Result(std::in_place, *this);
    } else if constexpr (std::is_same_v<T, bool>) {
        return IsBool() ? Result(integer != 0) : Result();
    } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
        return TryAsNumber<T>();
    } else if constexpr (std::is_same_v<T, std::string>) {
        return IsText() ? Result(text) : Result();
    } else if constexpr (std::is_same_v<T, ListRef>) {
        return IsList() ? Result(AsList()) : Result();
    } else if constexpr (std::is_same_v<T, DictionaryRef>) {
        return IsDictionary() ? Result(AsDictionary()) : Result();
    } else if constexpr (isOptional<T>) {
        T inner = IsNull() ? T() : TryAs<typename T::value_type>();
        return inner || IsNull() ? Result(std::in_place, std::move(inner)) : Result();
    } else if constexpr (isRef<T> || isHandle<T>) {
        auto* target = IsObject() ? dynamic_cast<typename T::Target*>(object.Get()) : nullptr;
        return target || IsNull() ? Result(std::in_place, target) : Result();
    } else {
        if (kind == ValueKind::Struct || kind == ValueKind::Callback) {
            const auto* box = dynamic_cast<const Detail::Box<T>*>(object.Get());
            return box ? Result(std::in_place, box->content) : Result();
        }
        if constexpr (Detail::isVector<T>)
            return TryAsVector<T>();
        else if constexpr (std::is_base_of_v<AnyCallback, T>)
            return IsNull() ? Result(std::in_place) : Result();
        else
            return Result();
    }
}

template <class T>
std::optional<T> Value::TryAsNumber() const {
    const auto cast = [](auto number) { return number ? std::optional(static_cast<T>(*number)) : std::nullopt; };
    if constexpr (std::is_enum_v<T>) {
        return cast(TryAsNumber<std::underlying_type_t<T>>());
    } else if constexpr (std::is_floating_point_v<T>) {
        return cast(TryAsDouble());
    } else if constexpr (std::is_unsigned_v<T> && sizeof(T) == 8) {
        return cast(TryAsUInt64());
    } else {
        const std::optional<int64_t> number = TryAsInt64();
        return number && static_cast<T>(*number) == *number ? cast(number) : std::nullopt;
    }
}

template <class T>
std::optional<T> Value::TryAsVector() const {
    if (!IsList())
        return std::nullopt;
    T result;
    for (const Value& item : *list) {
        auto converted = item.TryAs<typename T::value_type>();
        if (!converted)
            return std::nullopt;
        result.push_back(std::move(*converted));
    }
    return result;
}

} // namespace Engine
