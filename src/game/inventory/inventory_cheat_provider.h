#pragma once

#include "game/core/cheats/abstract_cheat_provider.h"

namespace Pellory {

/// Lets a tester pick a cheat's argument from a list: "ChooseItem" gives an id, and "ChooseItemType" a name.
class InventoryCheatProvider final : public AbstractCheatProvider {
public:
    InventoryCheatProvider();

    int SortOrder() const override { return 200; }

private:
    using OnUpdated = Completion<void(const std::string&)>;

    void ChooseItem(const std::string& command, const std::string& argument, OnUpdated onCommandUpdated);
    void ChooseItemType(const std::string& command, const std::string& argument, OnUpdated onCommandUpdated);
    void Offer(const std::string& title, const std::vector<std::string>& searchOptions, OnUpdated onSelect) const;
};

} // namespace Pellory
