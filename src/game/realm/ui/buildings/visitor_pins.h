#pragma once

#include "runtime/value.h"

#include <vector>

namespace Pellory {

struct March;

/// Builds a line of small pictures of the heroes who visit a building.
class VisitorPins {
public:
    /// Returns the widget data of the pictures for the first `maxCount` visitors.
    static ListRef Create(const std::vector<Ref<March>>& visitors, int maxCount);
    /// Returns the number of visitors beyond the first `maxCount`, for whom `Create` returns no pictures.
    static int CountHidden(const std::vector<Ref<March>>& visitors, int maxCount);
};

} // namespace Pellory
