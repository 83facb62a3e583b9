#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

/// Reads a score. If it can't be converted, this logs an error and reads 0, so that the rest of the packet isn't lost.
struct ScoreConverter {
    static void Read(const Value& data, double& score, ReadContext& context);
    static Value Write(double score, WriteContext& context);
};

} // namespace Pellory
