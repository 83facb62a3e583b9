#pragma once

#include "runtime/hash_set.h"

#include <algorithm>

namespace Nuvo {

class HashSetExtension {
public:
    /// Removes all items for which `condition(item)` is true. Returns them in their former order.
    template <class T, class RemoveConditionFunction>
    static std::vector<T> Remove(HashSet<T>& hashSet, RemoveConditionFunction condition) {
        std::vector<T> removed;
        std::copy_if(hashSet.begin(), hashSet.end(), std::back_inserter(removed), condition);
        for (const T& item : removed)
            hashSet.Remove(item);
        return removed;
    }

    template <class T>
    static HashSet<T> Union(HashSet<T> set1, const HashSet<T>& set2) {
        set1.AddAll(set2);
        return set1;
    }

    /// Returns the first item. Throws `ArgumentOutOfRangeError` if the set is empty.
    template <class T>
    static T Any(const HashSet<T>& hashSet) {
        if (hashSet.IsEmpty())
            throw ArgumentOutOfRangeError("Can't fetch any from an empty HashSet");
        return *hashSet.begin();
    }
};

} // namespace Nuvo
