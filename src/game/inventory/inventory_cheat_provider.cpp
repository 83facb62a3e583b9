/*
 * Completes a cheat command with a value picked from a list. The constructor ties two handler
 * names to methods that gather the options. Each passes them to `Offer` with a callback that puts
 * the choice into the command and hands on the result.
 */
#include "game/inventory/inventory_cheat_provider.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/inventory_service.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace Pellory {

InventoryCheatProvider::InventoryCheatProvider() {
    argumentHandlers.Add("ChooseItem", {this, &InventoryCheatProvider::ChooseItem});
    argumentHandlers.Add("ChooseItemType", {this, &InventoryCheatProvider::ChooseItemType});
}

void InventoryCheatProvider::ChooseItem(const std::string& command, const std::string& argument,
                                        OnUpdated onCommandUpdated) {
    std::vector<std::string> searchOptions;
    for (const auto& [id, item] : TechTreeStore::Tables().items) {
        if (item)
            searchOptions.push_back(Format("{0} ---- {1}", item->name, item->id));
    }
    Offer("Choose an Item!", searchOptions, [=](const std::string& option) {
        // With the argument "X", picking "Sword ---- 42" turns "give X" into "give 42". The id is
        // the last part, so a separator within a name does no harm. The lambda copies the strings,
        // as the choice may come after this method returns.
        onCommandUpdated(ReplaceAll(command, argument, Split(option, " ---- ").back()));
    });
}

void InventoryCheatProvider::ChooseItemType(const std::string& command, const std::string& argument,
                                            OnUpdated onCommandUpdated) {
    std::vector<std::string> searchOptions;
    for (const auto& [type, items] : InventoryService::CounterUnitsByType())
        searchOptions.push_back(EnumName(type));
    Offer("Choose an Item Type!", searchOptions,
          [=](const std::string& option) { onCommandUpdated(ReplaceAll(command, argument, option)); });
}

void InventoryCheatProvider::Offer(const std::string& title, const std::vector<std::string>& searchOptions,
                                   OnUpdated onSelect) const {
    // Without a UI manager no list appears, and `onSelect` is never called.
    if (uiManager)
        uiManager->ShowStringListSelection(title, searchOptions, onSelect, /*shouldSplit=*/false, /*shouldSort=*/true);
}

} // namespace Pellory
