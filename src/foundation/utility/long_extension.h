#pragma once

#include "runtime/namespaces.h"

#include <cstdint>

namespace Nuvo {

class LongExtension {
public:
    /// Rounds to the nearest `float`, because a `float` can't hold every large number exactly.
    static constexpr float ToFloat(int64_t val) { return static_cast<float>(val); }
};

} // namespace Nuvo
