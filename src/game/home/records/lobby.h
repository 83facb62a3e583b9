#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// The catalogue record of a lobby, a site where heroes wait between marches.
struct Lobby : SharedRecord {
    std::string name;
    std::string displayedAsset;

    static void Describe(Fields<Lobby>& fields);
};

} // namespace Pellory
