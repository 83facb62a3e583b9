#pragma once

#include "runtime/enum_names.h"
#include "runtime/ordered_table.h"

#include <initializer_list>

namespace Engine {

/// One entry of a `Dictionary`. Do not change the key of an entry that is in a dictionary.
template <class K, class V>
struct KeyValue {
    K key;
    V value;
};

namespace Detail {

[[noreturn]] void ThrowKeyNotFound(const std::string& key);
[[noreturn]] void ThrowDuplicateKey(const std::string& key);

template <class K>
std::string KeyText(const K& key) {
    if constexpr (std::is_convertible_v<K, std::string_view>)
        return std::string(key);
    else if constexpr (std::is_arithmetic_v<K>)
        return std::to_string(key);
    else if constexpr (NamedEnum<K>)
        return EnumName(key);
    else if constexpr (std::is_enum_v<K>)
        return std::to_string(static_cast<int64_t>(key));
    else if constexpr (requires { key.ToString(); })
        return key.ToString();
    else
        return TypeName(typeid(K));
}

} // namespace Detail

/// A hash map that keeps the order of insertion and removes entries in constant time.
///
/// After a key was added or removed, existing iterators throw when they are used. Replacing a value does not affect
/// them. As with a vector, pointers and references to values are valid until the next key is added or removed.
template <class K, class V>
class Dictionary {
    using Table = Detail::OrderedTable<K, KeyValue<K, V>>;

public:
    using Key = K;
    using Mapped = V;
    using Entry = KeyValue<K, V>;
    using Lookup = typename Table::Lookup;
    using value_type = Entry;
    using iterator = typename Table::MutableIterator;
    using const_iterator = typename Table::ConstIterator;

    Dictionary() = default;
    Dictionary(std::initializer_list<Entry> entries) {
        for (const Entry& entry : entries)
            Set(entry.key, entry.value);
    }

    int Count() const { return table.Count(); }
    bool IsEmpty() const { return Count() == 0; }
    bool Contains(Lookup key) const { return table.Find(key) != nullptr; }

    /// Returns a pointer to the value of a key, or null if the key is missing.
    V* Find(Lookup key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
    const V* Find(Lookup key) const {
        const Entry* entry = table.Find(key);
        return entry ? &entry->value : nullptr;
    }

    /// Returns the value of a key. Throws `KeyNotFoundError` if the key is missing.
    V& At(Lookup key) { return const_cast<V&>(std::as_const(*this).At(key)); }
    const V& At(Lookup key) const {
        const V* value = Find(key);
        if (!value)
            Detail::ThrowKeyNotFound(Detail::KeyText(key));
        return *value;
    }

    /// Returns a copy of the value of a key, or `fallback` if the key is missing.
    V Get(Lookup key, V fallback = V()) const {
        const V* value = Find(key);
        return value ? *value : std::move(fallback);
    }

    /// Returns the value of a key, and adds the key first if it is missing. Use it for writing. For reading, use `At`
    /// or `Get`.
    V& operator[](Lookup key) {
        V* value = Find(key);
        return value ? *value : table.Append({K(key), V()}).value;
    }

    /// Adds a key, or replaces the value of an existing key. An existing key keeps its place in the order.
    void Set(Lookup key, V value) {
        if (V* existing = Find(key))
            std::swap(*existing, value);
        else
            table.Append({K(key), std::move(value)});
    }

    /// Adds a key. If it already exists, changes nothing and returns false.
    bool TryAdd(Lookup key, V value) {
        if (Contains(key))
            return false;
        table.Append({K(key), std::move(value)});
        return true;
    }

    /// Adds a key. Throws `ArgumentError` if it already exists.
    void Add(Lookup key, V value) {
        if (!TryAdd(key, std::move(value)))
            Detail::ThrowDuplicateKey(Detail::KeyText(key));
    }

    bool Remove(Lookup key) { return table.Extract(key).has_value(); }

    /// Removes a key and returns its value. Returns null if the key is missing.
    std::optional<V> Take(Lookup key) {
        std::optional<Entry> entry = table.Extract(key);
        return entry ? std::optional<V>(std::in_place, std::move(entry->value)) : std::optional<V>();
    }

    /// Removes the entries for which `predicate(key, value)` is true. Returns the number of removed entries.
    template <class Predicate>
    int RemoveWhere(Predicate predicate) {
        std::vector<K> keysToRemove;
        for (const auto& [key, value] : *this) {
            if (predicate(key, value))
                keysToRemove.push_back(key);
        }
        for (const K& key : keysToRemove)
            Remove(key);
        return static_cast<int>(keysToRemove.size());
    }

    void Clear() { table.Clear(); }
    void Reserve(size_t capacity) { table.Reserve(capacity); }

    /// This function and `Values` return copies, so the dictionary may change while a caller iterates over them.
    std::vector<K> Keys() const { return Collect(&Entry::key); }
    std::vector<V> Values() const { return Collect(&Entry::value); }

    iterator begin() { return table.Begin(); }
    iterator end() { return table.End(); }
    const_iterator begin() const { return table.Begin(); }
    const_iterator end() const { return table.End(); }

    /// Two dictionaries are equal if they have the same keys with equal values, in any order.
    bool operator==(const Dictionary& other) const {
        for (const auto& [key, value] : *this) {
            const V* counterpart = other.Find(key);
            if (!counterpart || !AreEqual(value, *counterpart))
                return false;
        }
        return Count() == other.Count();
    }

private:
    template <class T>
    std::vector<T> Collect(T Entry::* member) const {
        std::vector<T> items;
        items.reserve(Count());
        for (const Entry& entry : *this)
            items.push_back(entry.*member);
        return items;
    }

    Table table;
};

} // namespace Engine
