#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// A lobby, as the configuration tables define it. In a lobby, heroes can wait between marches.
struct Lobby : SharedRecord {
    std::string name;
    std::string displayedAsset;

    static void Describe(Fields<Lobby>& fields);
};

} // namespace Pellory
