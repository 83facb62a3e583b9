#pragma once

#include "game/common/cheats/abstract_cheat_provider.h"

namespace Pellory {

/// Adds the argument handler "ChooseHero" for cheats. The tester picks a hero by name, and the handler writes the hero
/// type into the command.
class HeroCheatProvider final : public AbstractCheatProvider {
public:
    HeroCheatProvider();

    int SortOrder() const override { return 300; }

private:
    void ChooseHero(const std::string& command, const std::string& argument, OnCommandUpdated onUpdated);
    static std::vector<std::string> SearchOptions();
};

} // namespace Pellory
