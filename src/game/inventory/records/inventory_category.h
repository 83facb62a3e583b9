#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// A tab of the inventory.
struct InventoryCategory : SharedRecord {
    int id = 0;
    std::string name;
    int sortOrder = 0;
    bool active = false;

    static void Describe(Fields<InventoryCategory>& fields);
};

} // namespace Pellory
