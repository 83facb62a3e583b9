#pragma once

#include "runtime/value.h"

#include <vector>

namespace Pellory {

struct March;

/// The heroes who are in a building or bound for its lobby, as a row of pins.
class VisitorPins {
public:
    /// The first few.
    static ValueList Create(const std::vector<Ref<March>>& visitors, int maxCount);
    /// How many are left out.
    static int CountHidden(const std::vector<Ref<March>>& visitors, int maxCount);
};

} // namespace Pellory
