#pragma once

#include "runtime/namespaces.h"

#include <functional>
#include <string>
#include <vector>

namespace Pellory {

struct TechTree;

/// A member of `TechTree` as the cache and the shipped copy hold it: one JSON document under its name.
struct TechTreeField {
    /// The four members of the header and every table, those that take longest to read first.
    static const std::vector<TechTreeField>& All();

    std::string name;
    /// Throws `DataError`.
    std::function<void(std::string_view json, TechTree& tables)> read;
    std::function<std::string(const TechTree& tables)> write;
};

} // namespace Pellory
