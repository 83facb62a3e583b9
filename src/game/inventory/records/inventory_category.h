#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// A category of items. The inventory shows each category in its own tab.
struct InventoryCategory : SharedRecord {
    int id = 0;
    std::string name;
    int sortOrder = 0;
    bool active = false;

    static void Describe(Fields<InventoryCategory>& fields);
};

} // namespace Pellory
