/*
 * Chooses the look of a hero's progression buttons and leads the player to one of them. A caller's
 * dictionary gives each progression type a hint name. `AddNavigationHintForProgressionType` makes
 * a target with that name, and `ShouldHighlightProgressionType` later compares it with the name of
 * the current target. The two share no state except the target in the `NavigationController`, so
 * both need the same names for the same button.
 */
#include "game/heroes/ui/hero_progression_buttons.h"

#include "game/common/ui/pellory_button_child_widget_populator.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/user_hero.h"
#include "runtime/format.h"
#include "ui/navigation/navigation_controller.h"

namespace Pellory {
namespace {

// Returns a pointer to a member, so that one observer can compare whichever number the type stands
// for. Any type besides level and tier selects the rank.
int UserHero::* ProgressField(UserHeroExtension::ProgressionType type) {
    switch (type) {
    case HeroProgressionType::HERO_LEVEL: return &UserHero::level;
    case HeroProgressionType::HERO_TIER: return &UserHero::heroTier;
    default: return &UserHero::heroRank;
    }
}

} // namespace

DictionaryRef HeroProgressionButtons::PopulateButtonWidgetData(bool actionable, bool highlight) {
    using enum PelloryButtonChildWidgetPopulator::ButtonState;
    if (highlight)
        return PelloryButtonChildWidgetPopulator::PopulateWidgetData(actionable ? HIGHLIGHTED
                                                                                : HIGHLIGHTED_UNACTIONABLE);
    return PelloryButtonChildWidgetPopulator::PopulateWidgetData(actionable ? DEFAULT : UNACTIONABLE);
}

bool HeroProgressionButtons::ShouldHighlightProgressionType(UserHeroExtension::ProgressionType type,
                                                            const HeroProgressionNavigationHintDictionary& hints) {
    // Compares just the name. The hero type that the target also carries plays no part here.
    const Ref<NavigationHint>& target = NavigationController::Instance().NavigationTarget();
    return target && target->name == hints.Get(type);
}

void HeroProgressionButtons::AddNavigationHintForProgressionType(int heroType, UserHeroExtension::ProgressionType type,
                                                                 const HeroProgressionNavigationHintDictionary& hints) {
    auto& heroes = HeroStore::Instance().userHeroes;
    const Ref<UserHero> hero = heroes.Get(heroType);
    // A hero who is in the store but not active is treated like a missing one, and the current
    // target stays in place.
    if (!hero || !hero->active)
        return;
    const auto target = New<NavigationHint>(DictionaryRef{{"name", hints.Get(type)}, {"hero_type", ToText(heroType)}});
    NavigationController::Instance().SetNavigationTarget(target);
    // Ends the guidance as soon as the hero has gained the level, tier or rank to which the player is guided. `target`
    // owns this observer, so it no longer runs after the player has been guided to another target.
    const auto endGuidanceAfterProgress = [field = ProgressField(type)](const Ref<UserHero>& oldHero,
                                                                        const Ref<UserHero>& newHero) {
        // A rise from 4 to 5 clears the target. If another field of the hero changes, both values
        // are 4 and the guidance goes on.
        if (oldHero && newHero && (*newHero).*field > (*oldHero).*field)
            NavigationController::Instance().SetNavigationTarget(nullptr);
    };
    heroes.ObserveKey(heroType, {target, endGuidanceAfterProgress});
}

} // namespace Pellory
