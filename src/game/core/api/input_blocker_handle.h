#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

#include <vector>

namespace Pellory {

/// The server paths during whose calls an input blocker blocks. A folder, such as "game/hero/", stands for all of its
/// calls that may change something.
struct InputBlockerHandle : Asset {
    std::vector<std::string> urls;

    static void Describe(Fields<InputBlockerHandle>& fields);
};

} // namespace Pellory
