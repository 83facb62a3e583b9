#pragma once

#include "foundation/collections/pair.h"
#include "game/equipment/records/equipment_product.h"
#include "game/equipment/records/user_equipment_instance.h"

namespace Pellory {

/// The furniture that the player tries out in a slot. It is either an owned piece, or a product with a temporary piece
/// that represents it.
struct EquipmentPreviewDatum : Object {
    EquipmentPreviewDatum(std::string slotId, Ref<UserEquipmentInstance> piece)
        : targetSlot(std::move(slotId)), instance(std::move(piece)) {}
    EquipmentPreviewDatum(std::string slotId, const Ref<EquipmentProduct>& product)
        : targetSlot(std::move(slotId)), instance(EquipmentProductExtension::AsDummyUserEquipmentInstance(*product)),
          product(product) {}

    std::string targetSlot;
    Ref<UserEquipmentInstance> instance;
    /// The product that the player tries out. Null for an owned piece.
    Ref<EquipmentProduct> product;
};

/// The piece that is in a slot, or null, and the furniture that the player tries out in its place. `ObserverStore`
/// contains this pair in a `Value::Box`, under the key from `UIEquipmentService::GetGlobalEquipmentInstancePreviewKey`.
using EquipmentPreviewPair = Pair<Ref<UserEquipmentInstance>, Ref<EquipmentPreviewDatum>>;

} // namespace Pellory
