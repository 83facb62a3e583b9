/*
 * Maps an inventory category to its keys in the data, including its place in the order and its
 * active flag.
 */
#include "game/inventory/records/inventory_category.h"

#include "runtime/fields.h"

namespace Pellory {

void InventoryCategory::Describe(Fields<InventoryCategory>& fields) {
    fields.Add("id", &InventoryCategory::id)
        .Add("name", &InventoryCategory::name)
        .Add("sort_order", &InventoryCategory::sortOrder)
        .Add("active", &InventoryCategory::active);
}

} // namespace Pellory
