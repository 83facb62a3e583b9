/*
 * Lets a tester fill in a cheat's argument by picking a hero from a list. The constructor
 * registers `ChooseHero` under the name that cheats refer to, and the options come from the table
 * of heroes.
 */
#include "game/heroes/ui/hero_cheat_provider.h"

#include "engine/data/type_registry.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/records/hero.h"
#include "runtime/sort.h"

namespace Pellory {

HeroCheatProvider::HeroCheatProvider() {
    argumentHandlers.Add("ChooseHero", {this, &HeroCheatProvider::ChooseHero});
}

void HeroCheatProvider::ChooseHero(const std::string& command, const std::string& argument,
                                   OnCommandUpdated onUpdated) {
    // Does nothing without a UI manager. Sorting is off to keep the order that `SearchOptions`
    // sets up.
    if (uiManager)
        uiManager->ShowStringListSelection("Choose a Hero!", SearchOptions(),
                                           FillInWhenChosen(command, argument, onUpdated),
                                           /*shouldSplit=*/true, /*shouldSort=*/false);
}

std::vector<std::string> HeroCheatProvider::SearchOptions() {
    std::vector<Ref<Hero>> heroes;
    for (const auto& [heroType, hero] : TechTreeStore::Tables().heroes)
        heroes.push_back(hero);
    // Sorted as numbers before the texts are built, since as text 10 would come before 2.
    SortBy(heroes, [](const Ref<Hero>& hero) { return hero->heroType; });

    std::vector<std::string> options;
    for (const Ref<Hero>& hero : heroes)
        options.push_back(IdOption(hero->name, hero->heroType));
    return options;
}

const Registration heroCheatProvider([](TypeRegistry& types) { types.Add<HeroCheatProvider>(); });

} // namespace Pellory
