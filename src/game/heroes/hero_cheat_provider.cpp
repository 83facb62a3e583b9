/*
 * Offers a list of heroes for the `ChooseHero` argument of a cheat command, and puts the type of
 * the chosen hero into the command.
 */
#include "game/heroes/hero_cheat_provider.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero.h"
#include "runtime/format.h"
#include "runtime/sort.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

constexpr std::string_view SEPARATOR = " ---- ";

std::vector<std::string> SearchOptions() {
    std::vector<Ref<Hero>> heroes;
    for (const auto& [heroType, hero] : TechTreeStore::Tables().heroes)
        heroes.push_back(hero);
    // Sorts the records before they become text, so the order follows the hero type and not the
    // name.
    SortBy(heroes, [](const Ref<Hero>& hero) { return hero->heroType; });

    std::vector<std::string> options;
    for (const Ref<Hero>& hero : heroes)
        options.push_back(Format("{0} ---- {1}", hero->name, hero->heroType));
    return options;
}

} // namespace

HeroCheatProvider::HeroCheatProvider() {
    argumentHandlers.Add("ChooseHero", {this, &HeroCheatProvider::ChooseHero});
}

void HeroCheatProvider::ChooseHero(const std::string& command, const std::string& argument,
                                   Completion<void(const std::string&)> onCommandUpdated) {
    // Searches from the end, so a name that contains the separator does no harm. For "Foo ---- 12"
    // the separator starts at 3 and is 6 long, so the text from 9 on, "12", replaces the argument.
    // The lambda holds copies, because the selection may come after this method has returned.
    const auto onSelect = [=](const std::string& option) {
        onCommandUpdated(ReplaceAll(command, argument, option.substr(option.rfind(SEPARATOR) + SEPARATOR.size())));
    };
    if (uiManager)
        uiManager->ShowStringListSelection("Choose a Hero!", SearchOptions(), onSelect, true, false);
}

} // namespace Pellory
