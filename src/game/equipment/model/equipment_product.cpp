/*
 * Ties the members of a store offer to the names of its data fields, and turns an offer into a
 * temporary piece, so that code written for owned pieces can also show one that the player doesn't
 * own.
 */
#include "game/equipment/model/equipment_product.h"

#include "game/equipment/model/user_equipment_instance.h"
#include "game/services/model/reward.h"
#include "runtime/fields.h"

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

std::pair<int64_t, std::string> EquipmentProductExtension::ToTuple(const EquipmentProduct& product) {
    return {product.equipmentId, product.productId};
}

Ref<UserEquipmentInstance> EquipmentProductExtension::AsDummyUserEquipmentInstance(const EquipmentProduct& product) {
    const auto piece = New<UserEquipmentInstance>();
    // The product for equipment 42 gets the piece id -42. Two products for the same equipment get
    // the same id, so it can't tell them apart; `ToTuple` can.
    piece->instanceId = -product.equipmentId;
    piece->equipmentId = product.equipmentId;
    // The tracks come from the offer, so the preview shows the piece as it would be sold.
    piece->aProgression = product.aProgression;
    piece->bProgression = product.bProgression;
    piece->cProgression = product.cProgression;
    piece->active = true;
    return piece;
}

} // namespace Pellory
