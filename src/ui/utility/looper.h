#pragma once

#include "runtime/dictionary.h"
#include "runtime/format.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Nuvo {

/// A cursor that goes round and round the elements of a keyed collection, for pickers with arrows.
/// It keeps its own copy of the collection. A starting key that it lacks gives the index -1.
template <class T>
class Looper {
public:
    using Elements = Dictionary<int, T>;
    using Comparison = std::function<int(const T&, const T&)>;

    /// Over `keySet` or else all keys, in the order of the comparison or else of the keys.
    explicit Looper(Elements elements, std::optional<int> startingKey = {}, std::optional<std::vector<int>> keySet = {},
                    const Comparison& comparison = {})
        : dict(std::move(elements)), orderedKeys(keySet ? std::move(*keySet) : dict.Keys()) {
        if (comparison)
            Sort(orderedKeys, [&](int a, int b) { return comparison(dict.Get(a), dict.Get(b)); });
        else
            Sort(orderedKeys);
        StartAt(startingKey);
    }

    /// The keys are the list's indices.
    Looper(const std::vector<T>& list, int startingIndex) : index(startingIndex) {
        for (const T& element : list)
            dict.Set(dict.Count(), element);
        orderedKeys = dict.Keys();
    }

    /// Over the keys just as they are given.
    static Looper InOrder(Elements elements, std::optional<int> startingKey, std::vector<int> orderedKeys) {
        Looper looper(std::move(elements), {}, std::vector<int>());
        looper.orderedKeys = std::move(orderedKeys);
        looper.StartAt(startingKey);
        return looper;
    }

    /// These two throw `ArgumentOutOfRangeError` when the index is not that of a key.
    const T& GetCurrent() const {
        if (orderedKeys.empty())
            throw ArgumentOutOfRangeError("No elements of type {T}!");
        return dict.At(GetCurrentKey());
    }

    int GetCurrentKey() const {
        if (index < 0 || index >= GetCount())
            throw ArgumentOutOfRangeError(Format("The looper has no element {0}", index));
        return orderedKeys[index];
    }

    int GetIndex() const { return index; }
    int GetCount() const { return static_cast<int>(orderedKeys.size()); }
    /// Such as "3/7".
    std::string GetDisplayPagination() const { return Format("{0}/{1}", index + 1, GetCount()); }

    /// These two return the new index.
    int MoveNext() { return MoveTo(index + 1); }
    int MovePrevious() { return MoveTo(index + GetCount() - 1); }

private:
    int MoveTo(int position) { return index = orderedKeys.empty() ? position : position % GetCount(); }

    void StartAt(std::optional<int> key) {
        if (!key)
            return;
        const auto found = std::ranges::find(orderedKeys, *key);
        index = found == orderedKeys.end() ? -1 : static_cast<int>(found - orderedKeys.begin());
    }

    Elements dict;
    std::vector<int> orderedKeys;
    int index = 0;
};

} // namespace Nuvo
