#pragma once

#include "foundation/collections/nullable.h"
#include "runtime/format.h"

#include <numeric>

namespace Nuvo {

/// Operations on any dictionary with `Find`, `Set`, `Remove` and entries to walk: a `Dictionary`,
/// a `ValueDictionary` or an observable one, which sees each change as an ordinary one. Where a
/// dictionary "may be null", a pointer, reference or optional serves too.
class DictionaryExtension {
    template <class Holder>
    using EntryOf = std::remove_cvref_t<decltype(*ContainerOrNull(std::declval<Holder&>())->begin())>;
    template <class Holder>
    using KeyOf = decltype(EntryOf<Holder>::key);
    template <class Holder>
    using ValueOf = decltype(EntryOf<Holder>::value);

public:
    /// The first entry's key or value; the type's default when there is none.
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

    /// The stored value, or else `defValSelector()`, which is not stored. `dict` may be null.
    template <class Map, class Key, class Selector>
    static ValueOf<Map> GetValueOrDefault(const Map& dict, const Key& key, Selector defValSelector) {
        if (const auto* value = Find(dict, key))
            return *value;
        return defValSelector();
    }

    /// The stored value or null; for values that have no null, a pointer to it. `dict` may be null.
    template <class Map, class Key>
    static auto GetValueOrNull(Map&& dict, const Key& key) {
        auto* value = Find(dict, key);
        if constexpr (Nullable<ValueOf<Map>>)
            return value ? *value : ValueOf<Map>();
        else
            return value;
    }

    /// Writes every entry of `inputDict`, which may be null. With `removeNulls`, a null deletes its key.
    template <class Base, class Input>
    static void Merge(Base&& baseDict, const Input& inputDict, bool removeNulls = false) {
        ForEach(inputDict, [&](const auto& key, const auto& value) {
            if (removeNulls && IsNullValue(value))
                baseDict.Remove(key);
            else
                baseDict.Set(key, value);
        });
    }

    /// As above with `removeNulls`, but a present item stays when `comparison(present, new)` is
    /// positive. Every other entry is reported to `handleMerge(oldItem, newItem)`.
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

    /// `handleCombine(left, right)` for each key of either side, a missing value being the default.
    /// Both sides may be null.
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

    /// Stores `handleCombine(present or default, input)` for each entry of `inputDict`, which may be null.
    template <class K, class V, class Input, class HandleCombine>
    static void Combine(Dictionary<K, V>& baseDict, const Input& inputDict, HandleCombine handleCombine) {
        ForEach(inputDict,
                [&](const K& key, const V& value) { baseDict.Set(key, handleCombine(baseDict.Get(key), value)); });
    }

    /// Combines `value` with the present one, or adds it as it is. Returns what is then stored.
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

    /// Folds from the left with `collapseFunction(aggregate, entry)`.
    template <class Map, class CollapseFunction>
    static ValueOf<Map> Collapse(const Map& dict, CollapseFunction collapseFunction, ValueOf<Map> aggregate) {
        return std::accumulate(dict.begin(), dict.end(), std::move(aggregate), collapseFunction);
    }

    /// Removes the entries for which `condition(entry)` holds and returns them in order.
    template <class Map, class RemoveConditionFunction>
    static std::vector<EntryOf<Map>> Remove(Map&& dict, RemoveConditionFunction condition) {
        std::vector<EntryOf<Map>> removed;
        std::copy_if(dict.begin(), dict.end(), std::back_inserter(removed), condition);
        for (const auto& entry : removed)
            dict.Remove(entry.key);
        return removed;
    }

    /// Moves a value to another key, over whatever was there. The keys are copied, since they may lie in `dict`.
    template <class Map>
    static void ReplaceKey(Map&& dict, KeyOf<Map> oldKey, KeyOf<Map> newKey) {
        const auto* value = dict.Find(oldKey);
        if (!value || AreEqual(oldKey, newKey))
            return;
        dict.Set(newKey, ValueOf<Map>(*value));
        dict.Remove(oldKey);
    }

    /// As in "(1, a), (2, b), ". `dict` may be null.
    template <class Map>
    static std::string ToDebugString(const Map& dict) {
        std::string text = IsNullValue(dict) ? "null" : "";
        ForEach(dict, [&](const auto& key, const auto& value) { text += Format("({0}, {1}), ", key, value); });
        return text;
    }

    /// The value under a key, which is first made when missing: for a `Ref`, a new object.
    template <class K, class V>
    static V& SetDefault(Dictionary<K, V>& dictionary, typename Dictionary<K, V>::Lookup key) {
        if (V* value = dictionary.Find(key))
            return *value;
        return dictionary[key] = MakeNew<V>();
    }

    /// The same inside dynamic data: `SetDefault<ValueList>(data, "cells")`. Throws `InvalidCastError` for
    /// a value of another type. A stored null is returned, or replaced where `T` has no null.
    template <class T>
    static T SetDefault(const ValueDictionary& dictionary, std::string_view key) {
        const Value* value = dictionary.Find(key);
        if (value && (Nullable<T> || !value->IsNull()))
            return value->As<T>();
        T created = MakeNew<T>();
        dictionary.Set(key, created);
        return created;
    }

    /// Stores each item under `keyDelegate(item)`, which may be a member. `collection` may be null.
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
