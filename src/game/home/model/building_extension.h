#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Pellory {

struct Building;

/// What follows from a building's catalogue record.
class BuildingExtension {
public:
    /// As in "Lv. 2 Kitchen".
    static std::string GetName(const Building& building, int level);
};

} // namespace Pellory
