#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

#include <vector>

namespace Pellory {

/// The paths of the calls during which a view ignores taps. A folder, such as "game/hero/", stands for all calls in it
/// for which `APIStatusManager::MayChangeState` is true.
struct InputBlockerHandle : Asset {
    std::vector<std::string> urls;

    static void Describe(Fields<InputBlockerHandle>& fields);
};

} // namespace Pellory
