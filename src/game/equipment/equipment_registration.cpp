/*
 * Enters the furniture types, mostly populators for the UI, in a type registry, together with a
 * few methods under string names. A single function makes all the entries and keeps no state of
 * its own.
 */
#include "game/equipment/equipment_registration.h"

#include "engine/data/type_registry.h"
#include "game/equipment/model/equipment_listing_config.h"
#include "game/equipment/ui/equipment_badges.h"
#include "game/equipment/ui/furniture_care.h"
#include "game/equipment/ui/furniture_detail_dialog_populator.h"
#include "game/equipment/ui/furniture_info_populators.h"
#include "game/equipment/ui/furniture_item_tap_preview_inventory_child_populator.h"
#include "game/equipment/ui/furniture_item_tap_preview_store_child_populator.h"
#include "game/equipment/ui/furniture_recycle_populator.h"
#include "game/equipment/ui/furniture_slot_inventory_popup_populator.h"
#include "game/equipment/ui/furniture_slot_preview_popup_populator.h"
#include "game/equipment/ui/furniture_sorting_section.h"
#include "game/equipment/ui/furniture_upgrade_populator.h"
#include "game/equipment/ui/gift_furniture_item_tap_preview_inventory_child_populator.h"
#include "game/equipment/ui/progression_vector_config.h"

namespace Pellory {

// If `registry` is the one that `TypeBinder` searches, this must run before the binder is first
// asked for one of these names, because it also remembers failed lookups.
void RegisterEquipmentTypes(TypeRegistry& registry) {
    registry.Add<EquipmentListingConfig>();
    registry.Add<FurnitureCare>().Add<ProgressionVectorConfig>();
    registry.Add<FurnitureDetailDialogPopulator>().Add<FurnitureUpgradePopulator>().Add<FurnitureRecyclePopulator>();
    registry.Add<FurnitureInfoPopulator>().Add<FurnitureProductInfoPopulator>();
    // The strings are separate from the C++ names. After renaming a method, keep its string, or
    // data that uses the old name no longer matches.
    registry.Add<FurnitureSortingSection>()
        .Method("OpenSearchItem", &FurnitureSortingSection::OpenSearchItem)
        .Method("ToggleAscend", &FurnitureSortingSection::ToggleAscend)
        .Method("ClearSearch", &FurnitureSortingSection::ClearSearch);
    registry.Add<FurnitureItemTapPreviewInventoryChildPopulator>().Add<FurnitureItemTapPreviewStoreChildPopulator>();
    registry.Add<GiftFurnitureItemTapPreviewInventoryChildPopulator>();
    registry.Add<FurnitureSlotPreviewPopupPopulator>().Add<FurnitureSlotInventoryPopupPopulator>();
    // Here, `Method` is called on the registry itself and not on the result of `Add`, so only the
    // function's address tells which class it comes from.
    registry.Method("PopulateInventoryTab", &FurnitureSlotInventoryPopupPopulator::PopulateInventoryTab)
        .Method("PopulateDummyInventoryData", &FurnitureSlotInventoryPopupPopulator::PopulateDummyInventoryData);
    registry.Add<EquippableEquipmentBadgeDataSource>().Add<UnviewedEquipmentBadgeDataSource>();
}

} // namespace Pellory
