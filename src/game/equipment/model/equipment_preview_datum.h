#pragma once

#include "foundation/collections/pair.h"
#include "game/equipment/records/equipment_product.h"
#include "game/equipment/records/user_equipment_instance.h"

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

/// What the global preview key holds, in a `Value::Box`: the piece in the slot, or null, and what would replace it.
using EquipmentPreviewPair = Pair<Ref<UserEquipmentInstance>, Ref<EquipmentPreviewDatum>>;

} // namespace Pellory
