#pragma once

#include "game/common/cheats/abstract_cheat_provider.h"

namespace Pellory {

/// Lets testers pick the argument of a cheat from a list. The handler "ChooseItem" fills in an item id, and
/// "ChooseItemType" the name of an item type.
class InventoryCheatProvider final : public AbstractCheatProvider {
public:
    InventoryCheatProvider();

    int SortOrder() const override { return 200; }

private:
    void ChooseItem(const std::string& command, const std::string& argument, OnCommandUpdated onUpdated);
    void ChooseItemType(const std::string& command, const std::string& argument, OnCommandUpdated onUpdated);
    void Offer(const std::string& title, const std::vector<std::string>& searchOptions,
               OnCommandUpdated onSelect) const;
};

} // namespace Pellory
