/*
 * Shows the result of a tier-up by comparing two tiers of a hero: their numbers, their highest
 * ranks and the skills that the new tier adds. `RuntimeSetup` settles which tiers are compared
 * before `StartRuntimePopulating` reads them. A sound accompanies the appearance of the view.
 */
#include "game/heroes/ui/hero_tier_upgrade_results_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/core/audio/audio_controller.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/records/skill.h"
#include "game/heroes/ui/hero_widget_data_factory.h"

#include <algorithm>

namespace Pellory {

void HeroTierUpgradeResultsPopulator::RuntimeInitialize() {
    // The listener also hears other transitions, so without this check the sound would play for
    // those as well.
    const auto playSound = [](TransitionType transition) {
        if (transition == TransitionType::Present)
            AudioController::Play("stinger.razeze.tier_up");
    };
    GetViewController()->AddDidTransitionEventListener({this, playSound});
}

void HeroTierUpgradeResultsPopulator::RuntimeSetup(const ListRef& args) {
    std::optional<int> previousTier;
    ReadArguments(args, heroType, heroTier, previousTier);
    // The default depends on `heroTier`, which must have been read already. With `heroTier` 4 and
    // no previous tier, the view compares 4 with 3. If 2 is passed, it shows what two tiers added
    // together.
    prevHeroTier = previousTier.value_or(heroTier - 1);
}

void HeroTierUpgradeResultsPopulator::StartRuntimePopulating() {
    const auto formatMaxRank = [this](int tier) {
        return LocalizationUtility::FormatDecimal(HeroTierExtension::GetMaxRank(heroType, tier));
    };
    widgetData["current_tier"] = LocalizationUtility::FormatDecimal(heroTier);
    widgetData["previous_tier"] = LocalizationUtility::FormatDecimal(prevHeroTier);
    // In this view, the cap of a tier is the highest rank that it allows, and not the highest level.
    widgetData["current_cap"] = formatMaxRank(heroTier);
    widgetData["previous_cap"] = formatMaxRank(prevHeroTier);

    const ListRef unlockedSkills;
    const std::vector<Ref<Skill>> previousSkills = HeroTierExtension::GetSkills(heroType, prevHeroTier);
    for (const Ref<Skill>& skill : HeroTierExtension::GetSkills(heroType, heroTier)) {
        // Keeps the skills of the new tier that the previous one lacks. With A and B before and A,
        // B and C now, C is listed. A skill that the new tier no longer has isn't mentioned.
        if (std::ranges::count(previousSkills, skill) == 0)
            unlockedSkills.Add(HeroWidgetDataFactory::PopulateSkillIcon(*skill, /*locked=*/false, heroType));
    }
    widgetData["unlocked_ability_list"] = unlockedSkills;
    SetDirty();
}

const Registration heroTierUpgradeResultsPopulator([](TypeRegistry& types) {
    types.Add<HeroTierUpgradeResultsPopulator>();
});

} // namespace Pellory
