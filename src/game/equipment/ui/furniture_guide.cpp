#include "game/equipment/ui/furniture_guide.h"

#include "game/common/pellory_view_constants.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment_product.h"
#include "game/equipment/ui/furniture_slot_inventory_popup_populator.h"
#include "game/equipment/ui/furniture_slot_preview_popup_populator.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/home/model/city_store.h"

namespace Pellory {
namespace {

/// Returns the slots of all rooms that are built, and of all heroes who have a room.
std::vector<FurnitureSlot> AllSlots() {
    std::vector<FurnitureSlot> slots;
    const auto addSlotsOf = [&](EntityType entityType, int entityId) {
        for (const auto& [slotId, record] : EquipmentUtils::GetEquipmentSlotItemViewsForEntity(entityType, entityId))
            slots.push_back({entityType, entityId, slotId});
    };
    for (const int heroType : HeroStoreUtils::GetPostedHeroTypes())
        addSlotsOf(EntityType::Hero, heroType);
    for (const auto& [landId, land] : CityStore::Instance().userLands) {
        if (land->buildingLevel.value_or(0) > 0)
            addSlotsOf(EntityType::Land, landId);
    }
    return slots;
}

/// Rates the slot as a place for new furniture. `isPreferred` counts most, then whether the slot is empty, and then
/// whether the player can afford a product. Returns 0 if no product is available for the slot, apart from the furniture
/// that is already in it.
int RateForPurchase(const FurnitureSlot& slot, bool isPreferred) {
    const Ref<UserEquipmentInstance> piece = slot.Piece();
    int bestRating = 0;
    for (const auto& product : EquipmentUtils::GetProductsOnSaleForSlot(slot.entityType, slot.slotId)) {
        const bool isAvailable = (!product->prerequisites || product->prerequisites->AreMet()) &&
                                 PelloryEquipmentExtension::IsEligibleToEquip(
                                     slot.entityType, slot.entityId, slot.slotId, product->aProgression,
                                     product->bProgression, product->cProgression);
        const bool isSameKindInSlot = piece && piece->equipmentId == product->equipmentId;
        if (!isAvailable || isSameKindInSlot)
            continue;
        const bool canAfford = ICloneableRewardExtensions::CanAfford(product->costs);
        bestRating = std::max(bestRating, 1 + 4 * isPreferred + 2 * !piece + canAfford);
    }
    return bestRating;
}

bool CanImprove(const FurnitureSlot& slot) {
    const Ref<UserEquipmentInstance> piece = slot.Piece();
    return piece && std::ranges::any_of(EnumValues<EquipmentProgressionType>(), [&](auto track) {
               return UserEquipmentInstanceExtension::CanUpgradeTrack(*piece, track, /*ignoreCost=*/true);
           });
}

/// Rates the slot as a place where the player can improve furniture. Whether they can afford an improvement counts more
/// than `isPreferred`. Returns 0 if the slot contains no furniture that can be improved.
int RateForImprovement(const FurnitureSlot& slot, bool isPreferred) {
    if (!CanImprove(slot))
        return 0;
    const bool canAfford = UserEquipmentInstanceExtension::CanUpgrade(*slot.Piece());
    return 1 + 2 * canAfford + isPreferred;
}

FurnitureSlot BestRatedSlot(std::string_view preferredSlotIdPrefix, int (*rate)(const FurnitureSlot&, bool)) {
    const std::vector<FurnitureSlot> slots = AllSlots();
    const auto best = std::ranges::max_element(slots, {}, [&](const FurnitureSlot& slot) {
        return rate(slot, !preferredSlotIdPrefix.empty() && slot.slotId.starts_with(preferredSlotIdPrefix));
    });
    return best == slots.end() ? FurnitureSlot() : *best;
}

} // namespace

ListRef FurnitureGuide::WhereToBuy(std::string_view preferredSlotIdPrefix) {
    const auto [entityType, entityId, slotId] = BestRatedSlot(preferredSlotIdPrefix, &RateForPurchase);
    return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewFurnitureSlotInventoryPopup,
                                                FurnitureSlotInventoryPopupPopulator::BuildArgs(
                                                    entityType, entityId, slotId, /*onEquipped=*/{}, /*onPurchased=*/{},
                                                    /*movesHomeCamera=*/true, /*toBuy=*/true));
}

ListRef FurnitureGuide::WhereToImprove(std::string_view preferredSlotIdPrefix) {
    const FurnitureSlot slot = BestRatedSlot(preferredSlotIdPrefix, &RateForImprovement);
    // If not even the best slot has furniture to improve, the player can buy a piece and improve it later.
    if (slot.slotId.empty() || !CanImprove(slot))
        return WhereToBuy(preferredSlotIdPrefix);
    const auto& [entityType, entityId, slotId] = slot;
    return ViewLayerPairExtension::ToViewParams(
        PelloryViewConstants::Instance().viewFurnitureSlotPreviewPopup,
        FurnitureSlotPreviewPopupPopulator::BuildArgs(entityType, entityId, slotId, {.movesHomeCamera = true}));
}

} // namespace Pellory
