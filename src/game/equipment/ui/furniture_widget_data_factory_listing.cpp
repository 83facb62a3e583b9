#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_listing_config.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/inventory/ui/inventory_widget_data_factory.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

using PiecesBySlot = FurnitureWidgetDataFactory::PiecesBySlot;

/// Returns the index, or a very high number if it is -1. Groups and slots that `EquipmentListingConfig` lacks thus come
/// last.
int IndexOrLast(int configIndex) {
    return configIndex < 0 ? std::numeric_limits<int>::max() : configIndex;
}

} // namespace

const LocalizedString FurnitureWidgetDataFactory::DROPDOWN_OPTION_ALL = "All";

ListRef FurnitureWidgetDataFactory::PopulateSortedPieces(std::vector<Ref<Piece>> pieces) {
    Sort(pieces, [](const auto& a, const auto& b) { return UserEquipmentInstanceExtension::CompareEquipment(*a, *b); });
    const ListRef cells;
    for (const Ref<Piece>& piece : pieces)
        cells.Add(PopulateUserEquipmentInstance(piece));
    return cells;
}

ListRef
FurnitureWidgetDataFactory::PopulateSectionedUserEquipmentSlotGroups(const std::string& equipmentType,
                                                                     const EquipmentUtils::EquipmentFilter& filter) {
    const PiecesBySlot ownedPieces = EquipmentUtils::GetPiecesBySlot(equipmentType, filter);
    const ListRef tabs;
    for (const auto& [groupId, slots] : TechTreeStore::Tables().equipmentSlotGroups) {
        PiecesBySlot piecesOfGroup;
        for (const auto& [slotId, slot] : slots) {
            // The eligibility groups have the names of the equipment types, "hero" and "land".
            if (slot->equipEligibilityGroupId == equipmentType)
                piecesOfGroup[slotId] = ownedPieces.Get(slotId);
        }
        if (const auto tabWithSlotFilter = PopulateUserEquipmentWithFilterSlotGroup(groupId, piecesOfGroup))
            tabs.Add(*tabWithSlotFilter);
    }
    // Sorts the tabs in the order of `EquipmentListingConfig`, which calls these groups "main groups".
    SortBy(tabs.Items(), [](const Value& tab) {
        const std::string& groupId = tab.Get(TAB_PAGE_CONTENT_KEY).Get(MAIN_GROUP_ID_KEY).AsText();
        return IndexOrLast(EquipmentListingConfig::Instance().GetMainIndex(groupId));
    });
    return tabs;
}

ListRef FurnitureWidgetDataFactory::PopulateUserEquipmentSlotGroups(const std::string& equipmentType,
                                                                    const EquipmentUtils::EquipmentFilter& filter) {
    const ListRef tabs;
    for (const auto& [slotName, pieces] : EquipmentUtils::GetPiecesBySlotName(equipmentType, filter))
        tabs.Add(InventoryWidgetDataFactory::PopulateCategoryTab(
            slotName, "UI/Layouts/Inventory/FurnitureCategoryTabPage",
            {{"inventory_furniture_list", PopulateSortedPieces(pieces)}}));
    return tabs;
}

// Returns a tab with the pieces for a group of slots, which the player can filter by slot. Null if there are no pieces.
std::optional<DictionaryRef>
FurnitureWidgetDataFactory::PopulateUserEquipmentWithFilterSlotGroup(const std::string& slotGroupId,
                                                                     const PiecesBySlot& piecesBySlot) {
    const auto page = PopulateUserEquipmentWithFilterDictionary(slotGroupId, piecesBySlot);
    if (!page)
        return std::nullopt;
    return InventoryWidgetDataFactory::PopulateCategoryTab(
        EquipmentListingConfig::Instance().GetMainDisplayName(slotGroupId),
        "UI/Layouts/Inventory/FurnitureCategoryWithFilterTabPage", *page);
}

// The dropdown of this page has an option for all slots together, and one for each slot for which there are pieces.
std::optional<DictionaryRef>
FurnitureWidgetDataFactory::PopulateUserEquipmentWithFilterDictionary(const std::string& slotGroupId,
                                                                      const PiecesBySlot& piecesBySlot) {
    const DictionaryRef cellsBySlotId;
    for (const auto& [slotId, pieces] : piecesBySlot) {
        if (!pieces.empty())
            cellsBySlotId[slotId] = PopulateSortedPieces(pieces);
    }
    if (cellsBySlotId.IsEmpty())
        return std::nullopt;

    std::vector<std::string> options = cellsBySlotId.Keys();
    SortBy(options, [&](const std::string& slotId) {
        return IndexOrLast(EquipmentListingConfig::Instance().GetSlotIndex(slotGroupId, slotId));
    });
    const ListRef allCells;
    for (const std::string& slotId : options)
        std::ranges::copy(cellsBySlotId.At(slotId).AsList(), std::back_inserter(allCells.Items()));
    const std::string optionForAllSlots = DROPDOWN_OPTION_ALL;
    options.insert(options.begin(), optionForAllSlots);
    cellsBySlotId[optionForAllSlots] = allCells;

    return DictionaryRef{{MAIN_GROUP_ID_KEY, slotGroupId},
                         {"dropdown_options", options},
                         {"option_data_dict", cellsBySlotId},
                         {"search_popup_title", EquipmentUtils::searchPopupTitle},
                         {"search_popup_description", EquipmentUtils::searchPopupFurnitureDescription},
                         {"search_popup_no_results", EquipmentUtils::searchPopupNoResults},
                         // The search looks for the player's text in this value of each cell.
                         {"filter_key", "furniture_item_name"}};
}

} // namespace Pellory
