#pragma once

#include "game/common/cheats/abstract_cheat_provider.h"

namespace Pellory {

/// Offers the handler "ChooseResearch", which fills in the id of a requirement picked from a list.
class RequirementCheatProvider final : public AbstractCheatProvider {
public:
    RequirementCheatProvider();

    int SortOrder() const override { return 100; }

private:
    void ChooseResearch(const std::string& command, const std::string& argument, OnCommandUpdated onUpdated);
    static std::vector<std::string> SearchOptions();
};

} // namespace Pellory
