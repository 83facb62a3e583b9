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
std::vector<FurnitureSlot> AllPlaces() {
    std::vector<FurnitureSlot> places;
    const auto add = [&](EntityType entityType, int entityId) {
        for (const auto& [slotId, slot] : EquipmentUtils::GetEquipmentSlotItemViewsForEntity(entityType, entityId))
            places.push_back({entityType, entityId, slotId});
    };
    for (const int heroType : HeroStoreUtils::GetPostedHeroTypes())
        add(EntityType::Hero, heroType);
    for (const auto& [landId, land] : CityStore::Instance().userLands) {
        if (land->buildingLevel.value_or(0) > 0)
            add(EntityType::Land, landId);
    }
    return places;
}

/// Rates the slot as a place for new furniture. `isPreferred` counts most, then whether the slot is empty, and then
/// whether the player can afford a product. Returns 0 if no product is available for the slot, apart from the furniture
/// that is already in it.
int SuitsPurchase(const FurnitureSlot& place, bool isPreferred) {
    const Ref<UserEquipmentInstance> piece = place.Piece();
    int best = 0;
    for (const auto& product : EquipmentUtils::GetProductsOnSaleForSlot(place.entityType, place.slotId)) {
        const bool isAvailable = (!product->prerequisites || product->prerequisites->AreMet()) &&
                                 PelloryEquipmentExtension::IsEligibleToEquip(
                                     place.entityType, place.entityId, place.slotId, product->aProgression,
                                     product->bProgression, product->cProgression);
        if (isAvailable && !(piece && piece->equipmentId == product->equipmentId))
            best = std::max(best,
                            1 + 4 * isPreferred + 2 * !piece + ICloneableRewardExtensions::CanAfford(product->costs));
    }
    return best;
}

/// Rates the slot as a place where the player can improve furniture. Whether they can afford an improvement counts more
/// than `isPreferred`. Returns 0 if the slot contains no furniture that can be improved.
int SuitsImprovement(const FurnitureSlot& place, bool isPreferred) {
    const Ref<UserEquipmentInstance> piece = place.Piece();
    const bool canImprove =
        piece && std::ranges::any_of(EnumValues<EquipmentProgressionType>(), [&](auto track) {
            return UserEquipmentInstanceExtension::CanUpgradeTrack(*piece, track, /*ignoreCost=*/true);
        });
    return canImprove ? 1 + 2 * UserEquipmentInstanceExtension::CanUpgrade(*piece) + isPreferred : 0;
}

FurnitureSlot Best(std::string_view preferred, int (*suitability)(const FurnitureSlot&, bool)) {
    const std::vector<FurnitureSlot> places = AllPlaces();
    const auto best = std::ranges::max_element(places, {}, [&](const FurnitureSlot& place) {
        return suitability(place, !preferred.empty() && place.slotId.starts_with(preferred));
    });
    return best == places.end() ? FurnitureSlot() : *best;
}

} // namespace

ValueList FurnitureGuide::WhereToBuy(std::string_view preferred) {
    const auto [entityType, entityId, slotId] = Best(preferred, &SuitsPurchase);
    return ViewLayerPairExtension::ToViewParams(
        PelloryViewConstants::Instance().viewFurnitureSlotInventoryPopup,
        FurnitureSlotInventoryPopupPopulator::BuildArgs(entityType, entityId, slotId, {}, {},
                                                        /*triggerHomeEvents=*/true, /*toBuy=*/true));
}

ValueList FurnitureGuide::WhereToImprove(std::string_view preferred) {
    const FurnitureSlot place = Best(preferred, &SuitsImprovement);
    // Chooses a slot for buying furniture if no furniture can be improved. The player can improve the new piece later.
    if (place.slotId.empty() || SuitsImprovement(place, false) == 0)
        return WhereToBuy(preferred);
    const auto& [entityType, entityId, slotId] = place;
    return ViewLayerPairExtension::ToViewParams(
        PelloryViewConstants::Instance().viewFurnitureSlotPreviewPopup,
        FurnitureSlotPreviewPopupPopulator::BuildArgs(entityType, entityId, slotId, {.triggerHomeEvents = true}));
}

} // namespace Pellory
