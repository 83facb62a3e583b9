/*
 * Fills a popup with cards of hired heroes and reports the one the player taps. `Refill` runs at
 * the start and again whenever the heroes or the player's balances change, and it records the hero
 * type of each cell. `OnHeroItemSelect` uses this record to turn a cell index back into a hero.
 */
#include "game/heroes/ui/hero_selection_popup_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/cell_list.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/inventory/model/player_balances.h"

namespace Pellory {

ListRef HeroSelectionPopupPopulator::BuildArgs(const HeroAction& onSelect, std::optional<int> initialHeroType,
                                               const std::optional<std::vector<int>>& heroTypes,
                                               const HeroPredicate& disabledPredicate) {
    // An empty list is not the same as an unset one: it stays empty and the popup offers nobody.
    // The fallback list is taken now, so a later refill doesn't add heroes hired in the meantime.
    return {initialHeroType, heroTypes ? *heroTypes : HeroStoreUtils::GetHiredHeroTypes(), onSelect, disabledPredicate};
}

void HeroSelectionPopupPopulator::RuntimeInitialize() {
    AddCallback("on_hero_item_selected", &HeroSelectionPopupPopulator::OnHeroItemSelect);
}

void HeroSelectionPopupPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, initialHeroType, heroTypes, selectUserHeroAction, disabledPredicate);
}

void HeroSelectionPopupPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&HeroSelectionPopupPopulator::Refill, HeroStore::Instance().userHeroes, PlayerBalances);
}

void HeroSelectionPopupPopulator::Refill() {
    const CellList cells;
    // Rebuilt together with the cells, because skipped heroes shift the indices. With types 3, 7
    // and 9, of which 7 isn't hired, cell 1 belongs to 9.
    shownHeroTypes.clear();
    for (const int heroType : heroTypes) {
        const Ref<UserHero> hero = HeroStoreUtils::GetHiredHeroes().Get(heroType);
        if (!hero)
            continue;
        const DictionaryRef cell = cells.Add("roomy");
        HeroWidgetDataFactory::PopulateHeroCardData(cell, *hero);
        // False for all cells if no initial hero type was given.
        cell["current"] = heroType == initialHeroType;
        cell["disabled"] = IsDisabled(hero);
        shownHeroTypes.push_back(heroType);
    }
    widgetData["razezes"] = cells;
}

void HeroSelectionPopupPopulator::OnHeroItemSelect(int index) {
    if (index < 0 || index >= std::ssize(shownHeroTypes))
        return;
    const Ref<UserHero> hero = HeroStoreUtils::GetHiredHeroes().Get(shownHeroTypes[index]);
    // Checks the hero anew, since the state may differ from the one at the last refill. A tap on a
    // disabled card leaves the popup open.
    if (!hero || IsDisabled(hero))
        return;
    selectUserHeroAction.InvokeIfSet(hero);
    DismissView();
}

// Without a predicate, no hero is disabled.
bool HeroSelectionPopupPopulator::IsDisabled(const Ref<UserHero>& hero) const {
    return disabledPredicate && disabledPredicate(hero);
}

const Registration heroSelectionPopupPopulator([](TypeRegistry& types) { types.Add<HeroSelectionPopupPopulator>(); });

} // namespace Pellory
