#pragma once

#include "foundation/collections/nullable.h"
#include "runtime/format.h"

#include <numeric>

namespace Nuvo {

/// Functions for dictionaries. Most of them accept a `Dictionary`, a `DictionaryRef` or an observable dictionary.
/// Where a comment says that a dictionary may be null, callers can also pass a pointer, a `Ref` or an optional.
class DictionaryExtension {
    template <class Holder>
    using EntryOf = std::remove_cvref_t<decltype(*ContainerOrNull(std::declval<Holder&>())->begin())>;
    template <class Holder>
    using KeyOf = decltype(EntryOf<Holder>::key);
    template <class Holder>
    using ValueOf = decltype(EntryOf<Holder>::value);

public:
    /// Returns the key of the first entry, or a default value if the dictionary is empty. The next two functions do the
    /// same for the value.
    template <class Map>
    static KeyOf<Map> AnyKey(const Map& dict) {
        return dict.Count() == 0 ? KeyOf<Map>() : (*dict.begin()).key;
    }

    template <class Map>
    static ValueOf<Map> AnyValue(const Map& dict) {
        return dict.Count() == 0 ? ValueOf<Map>() : (*dict.begin()).value;
    }

    template <class Map>
    static ValueOf<Map> GetOne(const Map& dict) {
        return AnyValue(dict);
    }

    /// Returns the value of `key`. If the key is missing, returns the result of `defValSelector()`, but doesn't store
    /// it. `dict` may be null.
    template <class Map, class Key, class Selector>
    static ValueOf<Map> GetValueOrDefault(const Map& dict, const Key& key, Selector defValSelector) {
        if (const auto* value = Find(dict, key))
            return *value;
        return defValSelector();
    }

    /// Returns the value of `key`, or null if the key is missing. If the type of the values can't be null, returns a
    /// pointer to the value. `dict` may be null.
    template <class Map, class Key>
    static auto GetValueOrNull(Map&& dict, const Key& key) {
        auto* value = Find(dict, key);
        if constexpr (Nullable<ValueOf<Map>>)
            return value ? *value : ValueOf<Map>();
        else
            return value;
    }

    /// Copies all entries of `inputDict` into `baseDict`. If `removeNulls` is true, a null value in `inputDict` removes
    /// its key from `baseDict`. `inputDict` may be null.
    template <class Base, class Input>
    static void Merge(Base&& baseDict, const Input& inputDict, bool removeNulls = false) {
        ForEach(inputDict, [&](const auto& key, const auto& value) {
            if (removeNulls && IsNullValue(value))
                baseDict.Remove(key);
            else
                baseDict.Set(key, value);
        });
    }

    /// Copies the entries of `inputDict` into `baseDict`. A null value removes its key. If `comparison(oldItem,
    /// newItem)` is positive, the old value stays. `handleMerge(oldItem, newItem)` runs after each entry that was
    /// copied or removed. `inputDict` may be null.
    template <class Base, class Input, std::invocable<ValueOf<Base>, ValueOf<Base>> Comparison>
    static void Merge(Base&& baseDict, const Input& inputDict, Comparison comparison,
                      const std::function<void(const ValueOf<Base>&, const ValueOf<Base>&)>& handleMerge = {}) {
        ForEach(inputDict, [&](const auto& key, const ValueOf<Base>& newItem) {
            const ValueOf<Base> oldItem = GetValueOrNull(baseDict, key);
            if (IsNullValue(newItem))
                baseDict.Remove(key);
            else if (!IsNullValue(oldItem) && comparison(oldItem, newItem) > 0)
                return;
            else
                baseDict.Set(key, newItem);
            if (handleMerge)
                handleMerge(oldItem, newItem);
        });
    }

    /// Calls `handleCombine(left, right)` for each key that is in at least one of the dictionaries, and returns a
    /// dictionary with the results. If one dictionary lacks the key, its value is replaced by a default value. Both
    /// dictionaries may be null.
    template <class Left, class Right, class HandleCombine>
    static auto FullJoin(const Left& lhs, const Right& rhs, HandleCombine handleCombine) {
        Dictionary<KeyOf<Left>, ValueOf<Left>> result;
        const auto none = [] { return ValueOf<Left>(); };
        const auto join = [&](const auto& key, const auto&) {
            if (!result.Contains(key))
                result.Add(key, handleCombine(GetValueOrDefault(lhs, key, none), GetValueOrDefault(rhs, key, none)));
        };
        ForEach(lhs, join);
        ForEach(rhs, join);
        return result;
    }

    /// Stores `handleCombine(baseValue, inputValue)` in `baseDict` for each key of `inputDict`. If `baseDict` lacks the
    /// key, `baseValue` is a default value. `inputDict` may be null.
    template <class K, class V, class Input, class HandleCombine>
    static void Combine(Dictionary<K, V>& baseDict, const Input& inputDict, HandleCombine handleCombine) {
        ForEach(inputDict,
                [&](const K& key, const V& value) { baseDict.Set(key, handleCombine(baseDict.Get(key), value)); });
    }

    /// Sets `key` to `handleCombine(oldValue, value)`, or to `value` if the key is missing. Returns the value that is
    /// now stored.
    template <class K, class V, class HandleCombine>
    static V Combine(Dictionary<K, V>& dictionary, typename Dictionary<K, V>::Lookup key, std::type_identity_t<V> value,
                     HandleCombine handleCombine) {
        if (const V* present = dictionary.Find(key))
            value = handleCombine(*present, value);
        dictionary.Set(key, value);
        return value;
    }

    template <class Map>
    static std::vector<EntryOf<Map>> ToList(const Map& dict) {
        return std::vector<EntryOf<Map>>(dict.begin(), dict.end());
    }

    /// Combines all entries into one value. It sets `aggregate` to `collapseFunction(aggregate, entry)` for each entry
    /// in turn, and returns the last result.
    template <class Map, class CollapseFunction>
    static ValueOf<Map> Collapse(const Map& dict, CollapseFunction collapseFunction, ValueOf<Map> aggregate) {
        return std::accumulate(dict.begin(), dict.end(), std::move(aggregate), collapseFunction);
    }

    /// Removes all entries for which `condition(entry)` is true. Returns them in their former order.
    template <class Map, class RemoveConditionFunction>
    static std::vector<EntryOf<Map>> Remove(Map&& dict, RemoveConditionFunction condition) {
        std::vector<EntryOf<Map>> removed;
        std::copy_if(dict.begin(), dict.end(), std::back_inserter(removed), condition);
        for (const auto& entry : removed)
            dict.Remove(entry.key);
        return removed;
    }

    /// Moves the value of `oldKey` to `newKey`, and replaces any value there. Does nothing if `oldKey` is missing. The
    /// keys are passed by value, because the caller may take them from `dict` itself.
    template <class Map>
    static void ReplaceKey(Map&& dict, KeyOf<Map> oldKey, KeyOf<Map> newKey) {
        const auto* value = dict.Find(oldKey);
        if (!value || AreEqual(oldKey, newKey))
            return;
        dict.Set(newKey, ValueOf<Map>(*value));
        dict.Remove(oldKey);
    }

    /// Returns a text such as "(1, a), (2, b), ", or "null" if `dict` is null.
    template <class Map>
    static std::string ToDebugString(const Map& dict) {
        std::string text = IsNullValue(dict) ? "null" : "";
        ForEach(dict, [&](const auto& key, const auto& value) { text += Format("({0}, {1}), ", key, value); });
        return text;
    }

    /// Returns the value of `key`. If the key is missing, first adds it with a default value, or with a new object if
    /// `V` is a `Ref`.
    template <class K, class V>
    static V& SetDefault(Dictionary<K, V>& dictionary, typename Dictionary<K, V>::Lookup key) {
        if (V* value = dictionary.Find(key))
            return *value;
        return dictionary[key] = MakeNew<V>();
    }

    /// Returns the value of `key` as a `T`, as in `SetDefault<ListRef>(data, "cells")`. If the key is missing or its
    /// value is null, first stores a new `T`. But if `T` can be null itself, a null value stays. Throws
    /// `InvalidCastError` if the value can't be converted to a `T`.
    template <class T>
    static T SetDefault(const DictionaryRef& dictionary, std::string_view key) {
        const Value* value = dictionary.Find(key);
        if (value && (Nullable<T> || !value->IsNull()))
            return value->As<T>();
        T created = MakeNew<T>();
        dictionary.Set(key, created);
        return created;
    }

    /// Stores each item of `collection` in `dictionary`, with `keyDelegate(item)` as its key. `keyDelegate` may also be
    /// a pointer to a member of the items. `collection` may be null.
    template <class Map, class Collection, class KeyDelegate>
    static void Update(Map&& dictionary, const Collection& collection, KeyDelegate keyDelegate) {
        if (const auto* items = ContainerOrNull(collection)) {
            for (const auto& item : *items)
                dictionary.Set(std::invoke(keyDelegate, item), item);
        }
    }

private:
    template <class Map, class Key>
    static auto* Find(Map& dict, const Key& key) {
        auto* map = ContainerOrNull(dict);
        return map ? map->Find(key) : nullptr;
    }

    template <class Map, class Visit>
    static void ForEach(const Map& dict, Visit visit) {
        if (const auto* map = ContainerOrNull(dict)) {
            for (const auto& entry : *map)
                visit(entry.key, entry.value);
        }
    }

    template <class T>
    static T MakeNew() {
        if constexpr (isRef<T>)
            return New<typename T::Target>();
        else
            return T();
    }
};

} // namespace Nuvo
