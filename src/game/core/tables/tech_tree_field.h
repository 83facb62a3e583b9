#pragma once

#include "runtime/namespaces.h"

#include <functional>
#include <string>
#include <vector>

namespace Pellory {

struct TechTree;

/// A member of `TechTree`. The cache and the shipped copy of the tables contain one JSON document for each member,
/// which has the member's name.
struct TechTreeField {
    /// Returns all members of `TechTree`: the tables, and four simple values, such as the version. Those that take
    /// longest to read come first.
    static const std::vector<TechTreeField>& All();

    std::string name;
    /// Reads the member from `json` into `tables`. Throws `DataError` if this fails.
    std::function<void(std::string_view json, TechTree& tables)> read;
    std::function<std::string(const TechTree& tables)> write;
};

} // namespace Pellory
