/*
 * Builds one flat list from a hero's tiers, with a row for each skill at the lowest active tier
 * that has it. `RuntimeSetup` stores the hero type and current tier, from which
 * `StartRuntimePopulating` builds the rows. Tapping a skill opens the popup for abilities.
 */
#include "game/heroes/ui/hero_tier_upgrade_info_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/skill.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

// Works on its own list, so that removing inactive rows and sorting don't touch the table.
std::vector<Ref<HeroTier>> ActiveTiersOf(int heroType) {
    std::vector<Ref<HeroTier>> tiers = TechTreeStore::Tables().heroTiers[heroType].Values();
    std::erase_if(tiers, std::not_fn(&IsActiveRow<HeroTier>));
    // The ascending order decides at which tier a skill is listed, because the caller keeps its
    // first occurrence.
    SortBy(tiers, [](const Ref<HeroTier>& tier) { return tier->heroTier; });
    return tiers;
}

} // namespace

void HeroTierUpgradeInfoPopulator::RuntimeInitialize() {
    AddCallback("on_ability_detail", [this](const ListRef& params) {
        HeroWidgetDataFactory::ViewHeroAbilityPopup(params, *GetViewController(), abilityDetailView);
    });
}

// Without tier rows, it logs an error and leaves "unlock_list" unset. If there are rows but none
// is active, the list is empty.
void HeroTierUpgradeInfoPopulator::StartRuntimePopulating() {
    if (TechTreeStore::Tables().heroTiers[heroType].IsEmpty())
        return Logging::LogError("Hero tiers don't exist for type {0}", heroType);
    const ListRef rows;
    // If tier 1 has skills A and B, and tier 2 has A, B and C, then tier 2 gets a row for C alone.
    HashSet<std::string> listedSkills;
    for (const Ref<HeroTier>& tier : ActiveTiersOf(heroType)) {
        const DictionaryRef row{{"tier_number", tier->heroTier}, {"is_unlocked", currentTier >= tier->heroTier}};
        const int rowCountBefore = rows.Count();
        for (const Ref<Skill>& skill : HeroTierExtension::GetSkills(*tier)) {
            if (!listedSkills.Add(skill->skillId))
                continue;
            // Each skill needs a dictionary of its own. Writing "ability" into the shared `row`
            // would make the rows of a tier show the same skill.
            const DictionaryRef skillRow = row.Clone();
            skillRow["ability"] =
                HeroWidgetDataFactory::PopulateSkillIcon(*skill, /*locked=*/false, heroType, /*heroRank=*/1);
            rows.Add(skillRow);
        }
        // A tier without a new skill still appears, as one row without "ability".
        const bool addsNoSkill = rows.Count() == rowCountBefore;
        if (addsNoSkill)
            rows.Add(row);
    }
    widgetData["unlock_list"] = rows;
    SetDirty();
}

void HeroTierUpgradeInfoPopulator::Describe(Fields<HeroTierUpgradeInfoPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("abilityDetail", &HeroTierUpgradeInfoPopulator::abilityDetailView);
}

const Registration heroTierUpgradeInfoPopulator([](TypeRegistry& types) { types.Add<HeroTierUpgradeInfoPopulator>(); });

} // namespace Pellory
