#include "game/heroes/ui/hero_progression_buttons.h"

#include "game/common/ui/pellory_button_child_widget_populator.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/user_hero.h"
#include "runtime/format.h"
#include "ui/navigation/navigation_controller.h"

namespace Pellory {

ValueDictionary HeroProgressionButtons::PopulateButtonWidgetData(bool actionable, bool highlight) {
    using enum PelloryButtonChildWidgetPopulator::ButtonState;
    return PelloryButtonChildWidgetPopulator::PopulateWidgetData(actionable  ? (highlight ? HIGHLIGHTED : DEFAULT)
                                                                 : highlight ? HIGHLIGHTED_UNACTIONABLE
                                                                             : UNACTIONABLE);
}

bool HeroProgressionButtons::ShouldHighlightProgressionType(UserHeroExtension::ProgressionType type,
                                                            const HeroProgressionNavigationHintDictionary& hints) {
    const Ref<NavigationHint>& target = NavigationController::Instance().NavigationTarget();
    return target && target->name == hints.Get(type);
}

void HeroProgressionButtons::AddNavigationHintForProgressionType(int heroType, UserHeroExtension::ProgressionType type,
                                                                 const HeroProgressionNavigationHintDictionary& hints) {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    if (hero && hero->active)
        NavigationController::Instance().SetNavigationTarget(
            New<NavigationHint>(ValueDictionary{{"name", hints.Get(type)}, {"hero_type", ToText(heroType)}}));
}

} // namespace Pellory
