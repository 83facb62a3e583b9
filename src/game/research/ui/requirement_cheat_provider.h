#pragma once

#include "game/common/cheats/abstract_cheat_provider.h"

namespace Pellory {

/// Lets cheats have an argument of the type "ChooseResearch". The tester picks a requirement from a list, and its id is
/// written into the cheat's command.
class RequirementCheatProvider final : public AbstractCheatProvider {
public:
    RequirementCheatProvider();

    int SortOrder() const override { return 100; }

private:
    void ChooseResearch(const std::string& command, const std::string& argument, OnCommandUpdated onUpdated);
    static std::vector<std::string> SearchOptions();
};

} // namespace Pellory
