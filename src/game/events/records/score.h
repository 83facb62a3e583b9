#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

/// Reads a score. One that makes no sense is logged and counts as 0, since the rest of the packet matters more.
struct ScoreConverter {
    static void Read(const Value& data, double& score, ReadContext& context);
    static Value Write(double score, WriteContext& context);
};

} // namespace Pellory
