#pragma once

#include "game/common/cheats/abstract_cheat_provider.h"

namespace Pellory {

/// Offers the handler "ChooseHero", which lets a tester pick a hero type by name.
class HeroCheatProvider final : public AbstractCheatProvider {
public:
    HeroCheatProvider();

    int SortOrder() const override { return 300; }

private:
    void ChooseHero(const std::string& command, const std::string& argument, OnCommandUpdated onUpdated);
    static std::vector<std::string> SearchOptions();
};

} // namespace Pellory
