#pragma once

#include "game/equipment/model/equipment_product.h"
#include "game/equipment/model/user_equipment_instance.h"

namespace Pellory {

/// What a slot is previewing: an owned piece, or a product and the piece that stands for it.
struct EquipmentPreviewDatum : Object {
    EquipmentPreviewDatum(std::string slotId, Ref<UserEquipmentInstance> piece)
        : targetSlot(std::move(slotId)), instance(std::move(piece)) {}
    EquipmentPreviewDatum(std::string slotId, const Ref<EquipmentProduct>& product)
        : targetSlot(std::move(slotId)), instance(EquipmentProductExtension::AsDummyUserEquipmentInstance(*product)),
          product(product) {}

    std::string targetSlot;
    Ref<UserEquipmentInstance> instance;
    /// Null for an owned piece.
    Ref<EquipmentProduct> product;
};

} // namespace Pellory
