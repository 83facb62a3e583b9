/*
 * Offers testers searchable lists of values for cheat arguments. The constructor registers one
 * handler for items and one for item types. Each handler collects its options from the game's data
 * and passes them to `Offer`, together with a callback from `FillInWhenChosen` that carries the
 * command and argument being filled in.
 */
#include "game/inventory/ui/inventory_cheat_provider.h"

#include "engine/data/type_registry.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/inventory_service.h"

namespace Pellory {

InventoryCheatProvider::InventoryCheatProvider() {
    argumentHandlers.Add("ChooseItem", {this, &InventoryCheatProvider::ChooseItem});
    argumentHandlers.Add("ChooseItemType", {this, &InventoryCheatProvider::ChooseItemType});
}

void InventoryCheatProvider::ChooseItem(const std::string& command, const std::string& argument,
                                        OnCommandUpdated onUpdated) {
    std::vector<std::string> searchOptions;
    // Pairs each name with its id, so that a tester can recognize the item although the cheat
    // takes an id.
    for (const auto& [id, item] : TechTreeStore::Tables().items)
        searchOptions.push_back(IdOption(item->name, item->id));
    Offer("Choose an Item!", searchOptions, FillInWhenChosen(command, argument, onUpdated));
}

void InventoryCheatProvider::ChooseItemType(const std::string& command, const std::string& argument,
                                            OnCommandUpdated onUpdated) {
    std::vector<std::string> searchOptions;
    for (const auto& [type, items] : InventoryService::CounterUnitsByType())
        searchOptions.push_back(EnumName(type));
    Offer("Choose an Item Type!", searchOptions, FillInWhenChosen(command, argument, onUpdated));
}

void InventoryCheatProvider::Offer(const std::string& title, const std::vector<std::string>& searchOptions,
                                   OnCommandUpdated onSelect) const {
    // Without a UI manager, no list appears and `onSelect` isn't run. Sorting is requested here,
    // so the handlers can add their options in any order.
    if (uiManager)
        uiManager->ShowStringListSelection(title, searchOptions, onSelect, /*shouldSplit=*/false, /*shouldSort=*/true);
}

const Registration inventoryCheatProvider([](TypeRegistry& types) { types.Add<InventoryCheatProvider>(); });

} // namespace Pellory
