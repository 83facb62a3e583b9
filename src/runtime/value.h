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
class ValueList;
class ValueDictionary;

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

/// Colours, coordinates, dates and the like, which become a `Value` without being asked.
template <class T>
concept SmallStruct = std::is_class_v<T> && !std::is_same_v<T, Value> && !std::is_same_v<T, std::nullopt_t> &&
                      !isOptional<T> && std::is_trivially_copyable_v<T> && !TextLike<T>;

/// A copy of a struct or callback, held as an object.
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

/// Anything: the JSON tree, request parameters, widget data and view arguments.
///
/// Lists, dictionaries and objects are shared by reference. An enumeration is held as its number,
/// an empty optional or a null reference as null, and a vector as a new list.
class Value {
public:
    Value() {}
    Value(std::nullptr_t) {}
    Value(std::nullopt_t) {}
    Value(const char* text) : Value(std::string(text)) {}
    Value(std::string text) : kind(ValueKind::Text), text(std::move(text)) {}
    Value(ValueList list);
    Value(ValueDictionary dictionary);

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

    /// Holds a copy of anything else; `As<T>()` gives it back.
    template <class T>
    static Value Box(T content) {
        return Value(ValueKind::Struct, New<Detail::Box<T>>(std::move(content)));
    }

    Value(const Value& other);
    Value(Value&& other) noexcept { TakeFrom(other); }
    /// By value, so that `data["a"] = data["b"]` is safe although it may move the entries.
    Value& operator=(Value other) noexcept;
    ~Value() {
        if (kind >= ValueKind::Text)
            Reset();
    }

    /// A null that lives for ever, for answering with a reference.
    static const Value& Null();

    ValueKind Kind() const { return kind; }
    /// The kind as errors name it: "a number", "a list" and so on.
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

    /// The value as a `T`, or nothing when it is not one. Numbers convert among themselves, to an
    /// integer only when nothing is lost. Null is a null reference, callback or optional.
    template <class T>
    std::optional<T> TryAs() const;

    /// Like `TryAs`, but throws `InvalidCastError`.
    template <class T>
    T As() const {
        std::optional<T> result = TryAs<T>();
        if (!result)
            ThrowNotA(typeid(T));
        return std::move(*result);
    }

    /// Like `TryAs`, but answers `fallback`.
    template <class T>
    T AsOr(T fallback = T()) const {
        std::optional<T> result = TryAs<T>();
        return result ? std::move(*result) : std::move(fallback);
    }

    /// Whether it is a `T` and not null.
    template <class T>
    bool Is() const {
        return !IsNull() && TryAs<T>().has_value();
    }

    /// These three throw `InvalidCastError` for another kind.
    const std::string& AsText() const;
    ValueList AsList() const;
    ValueDictionary AsDictionary() const;

    /// A dictionary's member. Null when it is absent or this is no dictionary, so reads can be chained.
    const Value& Get(std::string_view key) const;

    /// A copy that shares no list or dictionary with this one.
    Value DeepClone() const;

    /// For people: null is empty, a truth value "True" or "False", a list or dictionary its JSON.
    std::string ToString() const;

    /// By content: numbers whatever their kind, dictionaries in any order, objects by `Equals`.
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

/// A list of values. Copies share it, so a change shows through all of them; `Clone` makes another.
class ValueList {
public:
    using value_type = Value;
    using iterator = std::vector<Value>::iterator;
    using const_iterator = iterator;

    ValueList();
    ValueList(std::initializer_list<Value> values);
    explicit ValueList(std::vector<Value> values);
    // Copy only: a list that was moved from would be neither null nor usable.
    ValueList(const ValueList&) = default;
    ValueList& operator=(const ValueList&) = default;

    int Count() const { return static_cast<int>(items->size()); }
    bool IsEmpty() const { return items->empty(); }

    /// Throws `ArgumentOutOfRangeError` outside the list, as do `Insert` and `RemoveAt`.
    Value& operator[](int index) const;
    /// Null outside the list.
    const Value& Get(int index) const;

    void Add(Value value) const;
    void Insert(int index, Value value) const;
    void RemoveAt(int index) const;
    void Clear() const;

    ValueList Clone() const { return ValueList(*items); }
    bool IsSameAs(const ValueList& other) const { return items == other.items; }
    bool operator==(const ValueList& other) const;

    /// The items themselves, for algorithms.
    std::vector<Value>& Items() const { return *items; }
    iterator begin() const { return items->begin(); }
    iterator end() const { return items->end(); }

private:
    friend class Value;
    struct Share {};
    ValueList(Share, std::shared_ptr<std::vector<Value>> items) : items(std::move(items)) {}

    std::shared_ptr<std::vector<Value>> items;
};

/// Values by text key, in insertion order. Copies share it, so a change shows through all of them;
/// `Clone` makes another. `ValueDictionary data{{"item_id", id}, {"new_name", name}};`
class ValueDictionary {
public:
    using Storage = Dictionary<std::string, Value>;
    using value_type = Storage::Entry;
    using iterator = Storage::iterator;
    using const_iterator = iterator;

    ValueDictionary();
    ValueDictionary(std::initializer_list<Storage::Entry> members);
    // Copy only: a dictionary that was moved from would be neither null nor usable.
    ValueDictionary(const ValueDictionary&) = default;
    ValueDictionary& operator=(const ValueDictionary&) = default;

    int Count() const { return entries->Count(); }
    bool IsEmpty() const { return entries->IsEmpty(); }
    bool Contains(std::string_view key) const { return Find(key) != nullptr; }

    /// Tells an absent member (a null pointer) from a null one.
    Value* Find(std::string_view key) const;
    /// Null when absent.
    const Value& Get(std::string_view key) const;
    /// Throws `KeyNotFoundError` when absent.
    Value& At(std::string_view key) const;
    /// For writing: adds the member when absent.
    Value& operator[](std::string_view key) const;

    void Set(std::string_view key, Value value) const;
    /// Throws `ArgumentError` when the key is present.
    void Add(std::string_view key, Value value) const;
    bool Remove(std::string_view key) const;
    void Clear() const;

    std::vector<std::string> Keys() const;
    ValueDictionary Clone() const;
    bool IsSameAs(const ValueDictionary& other) const { return entries == other.entries; }
    bool operator==(const ValueDictionary& other) const;

    /// The entries themselves, for algorithms.
    Storage& Entries() const { return *entries; }
    iterator begin() const { return entries->begin(); }
    iterator end() const { return entries->end(); }

private:
    friend class Value;
    struct Share {};
    ValueDictionary(Share, std::shared_ptr<Storage> entries) : entries(std::move(entries)) {}

    std::shared_ptr<Storage> entries;
};

/// How test failures show a value.
void PrintTo(const Value& value, std::ostream* stream);

template <class T>
Value::Value(const std::vector<T>& items) : Value(ValueList()) {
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
    } else if constexpr (std::is_same_v<T, ValueList>) {
        return IsList() ? Result(AsList()) : Result();
    } else if constexpr (std::is_same_v<T, ValueDictionary>) {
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
