#pragma once

#include "runtime/namespaces.h"

#include <numeric>
#include <utility>

namespace Nuvo {

class CollectionExtension {
public:
    /// Combines all items into one value. It sets `aggregate` to `collapseFunction(aggregate, item)` for each item in
    /// turn, and returns the last result.
    template <class Collection, class CollapseFunction, class T = typename Collection::value_type>
    static T Collapse(const Collection& collection, CollapseFunction collapseFunction,
                      std::type_identity_t<T> aggregate) {
        return std::accumulate(collection.begin(), collection.end(), std::move(aggregate), collapseFunction);
    }
};

} // namespace Nuvo
