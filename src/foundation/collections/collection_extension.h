#pragma once

#include "runtime/namespaces.h"

#include <numeric>
#include <utility>

namespace Nuvo {

class CollectionExtension {
public:
    /// Folds from the left with `collapseFunction(aggregate, item)`.
    template <class Collection, class CollapseFunction, class T = typename Collection::value_type>
    static T Collapse(const Collection& collection, CollapseFunction collapseFunction,
                      std::type_identity_t<T> aggregate) {
        return std::accumulate(collection.begin(), collection.end(), std::move(aggregate), collapseFunction);
    }
};

} // namespace Nuvo
