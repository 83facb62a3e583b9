#pragma once

#include "runtime/dictionary.h"
#include "runtime/format.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Nuvo {

/// Goes through the elements of a collection in a circle, for example when the player taps arrow buttons. The index is
/// -1 if the collection doesn't contain the starting key.
template <class T>
class Looper {
public:
    using Elements = Dictionary<int, T>;
    using Comparison = std::function<int(const T&, const T&)>;

    /// Iterates over the keys in `keySet`, or over all keys if it is null. The elements are sorted by `comparison`, or
    /// by their keys if there is none.
    explicit Looper(Elements elements, std::optional<int> startingKey = {}, std::optional<std::vector<int>> keySet = {},
                    const Comparison& comparison = {})
        : dict(std::move(elements)), orderedKeys(keySet ? std::move(*keySet) : dict.Keys()) {
        if (comparison)
            Sort(orderedKeys, [&](int a, int b) { return comparison(dict.Get(a), dict.Get(b)); });
        else
            Sort(orderedKeys);
        StartAt(startingKey);
    }

    /// Iterates over a list. The keys are the indices of its elements.
    Looper(const std::vector<T>& list, int startingIndex) : index(startingIndex) {
        for (const T& element : list)
            dict.Set(dict.Count(), element);
        orderedKeys = dict.Keys();
    }

    /// Iterates over the elements in the order of `orderedKeys`.
    static Looper InOrder(Elements elements, std::optional<int> startingKey, std::vector<int> orderedKeys) {
        Looper looper(std::move(elements), {}, std::vector<int>());
        looper.orderedKeys = std::move(orderedKeys);
        looper.StartAt(startingKey);
        return looper;
    }

    /// This and the next function throw `ArgumentOutOfRangeError` if there is no element at the current index.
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
    /// Returns the position of the current element and the number of elements, such as "3/7".
    std::string GetDisplayPagination() const { return Format("{0}/{1}", index + 1, GetCount()); }

    /// This and the next function return the new index.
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
