/*
 * Finds, orders and time-checks the products that offer furniture, and turns a product into a
 * piece that no player owns. A product is identified by its equipment id and product id together.
 * Its sort order can come from the equipment record, so sorting products may read the tables.
 */
#include "game/equipment/records/equipment_product.h"

#include "foundation/logging/logging.h"
#include "game/common/records/reward.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

namespace Pellory {

void EquipmentProduct::Describe(Fields<EquipmentProduct>& fields) {
    fields.Add("equipment_id", &EquipmentProduct::equipmentId)
        .Add("product_id", &EquipmentProduct::productId)
        .Add("a_progression", &EquipmentProduct::aProgression)
        .Add("b_progression", &EquipmentProduct::bProgression)
        .Add("c_progression", &EquipmentProduct::cProgression)
        .Add("override_sort_order", &EquipmentProduct::overrideSortOrder)
        .Add("costs", &EquipmentProduct::costs)
        .Add("prerequisites", &EquipmentProduct::prerequisites)
        .Add("style", &EquipmentProduct::style)
        .Add("active", &EquipmentProduct::active)
        .Add("start_date", &EquipmentProduct::startDate)
        .Add("end_date", &EquipmentProduct::endDate);
}

void EquipmentProductKey::Describe(Fields<EquipmentProductKey>& fields) {
    fields.Add("equipment_id", &EquipmentProductKey::equipmentId).Add("product_id", &EquipmentProductKey::productId);
}

EquipmentProductKey EquipmentProductExtension::ToTuple(const EquipmentProduct& product) {
    return {product.equipmentId, product.productId};
}

// Reverses `ToTuple`: the equipment id selects the group of products, and the product id selects
// the row within it.
Ref<EquipmentProduct> EquipmentProductExtension::FromTuple(const EquipmentProductKey& key) {
    return TechTreeStore::Tables().equipmentProducts[key.equipmentId].Get(key.productId);
}

// Returns null after logging if the tables lack the equipment, so callers must check the result.
Ref<Equipment> EquipmentProductExtension::GetEquipmentTechTree(const EquipmentProduct& product) {
    const Ref<Equipment> equipment = TechTreeStore::Tables().equipment[product.equipmentId];
    if (!equipment)
        Logging::LogError("Equipment id {0} not found.", product.equipmentId);
    return equipment;
}

// An override wins even if it is 0, and then the equipment isn't looked up. Without an override, a
// product with missing equipment gets the largest int, which puts it last in ascending order.
int EquipmentProductExtension::GetSortOrder(const EquipmentProduct& product) {
    if (product.overrideSortOrder)
        return *product.overrideSortOrder;
    const Ref<Equipment> equipment = GetEquipmentTechTree(product);
    return equipment ? equipment->sortOrder : std::numeric_limits<int>::max();
}

// Both limits are inclusive, and a missing limit leaves that side open. With a start of 100 and an
// end of 200, the product is live at 100 and at 200, but not at 201. `active` and the
// prerequisites aren't considered here.
bool EquipmentProductExtension::IsLive(const EquipmentProduct& product) {
    const double now = TimeSyncStore::Instance().CurrentServerTimestamp();
    return (!product.startDate || now >= *product.startDate) && (!product.endDate || now <= *product.endDate);
}

// Without prerequisites, nothing is observed and `callback` isn't called, so callers can't rely on
// a first call.
void EquipmentProductExtension::ObservePrerequisites(const EquipmentProduct& product,
                                                     const ObserverCallback<>& callback) {
    if (product.prerequisites)
        PrerequisiteService::ObserveWithPrerequisiteSet(*product.prerequisites, callback);
}

// Creates a new piece on each call, with the progressions that the product specifies. Products of
// the same equipment get the same instance id: for equipment 42 it is -42 each time.
Ref<UserEquipmentInstance> EquipmentProductExtension::AsDummyUserEquipmentInstance(const EquipmentProduct& product) {
    const auto piece = New<UserEquipmentInstance>();
    // Real pieces have positive ids.
    piece->instanceId = -product.equipmentId;
    piece->equipmentId = product.equipmentId;
    piece->aProgression = product.aProgression;
    piece->bProgression = product.bProgression;
    piece->cProgression = product.cProgression;
    // Set regardless of the product's own `active`. `CanUpgradeTrackWithReason`, for example,
    // rejects an inactive piece before looking at its tracks.
    piece->active = true;
    return piece;
}

// Neither reference may be null. Products with equal sort orders count as equal, because no second
// criterion separates them.
int EquipmentProductComparer::operator()(const Ref<EquipmentProduct>& first,
                                         const Ref<EquipmentProduct>& second) const {
    return Compare(EquipmentProductExtension::GetSortOrder(*first), EquipmentProductExtension::GetSortOrder(*second));
}

} // namespace Pellory
