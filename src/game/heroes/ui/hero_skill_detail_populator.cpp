/*
 * Copies a skill's name, detail text and icon from the record given in the arguments to the view's
 * data, and adds a trigger chance if the tech tree tables hold one for the skill's id.
 */
#include "game/heroes/ui/hero_skill_detail_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/records/skill.h"
#include "game/heroes/records/skill_attribute.h"

namespace Pellory {

ListRef HeroSkillDetailPopulator::BuildArgs(const Ref<Skill>& skill) {
    return {skill};
}

void HeroSkillDetailPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, skill);
}

void HeroSkillDetailPopulator::StartRuntimePopulating() {
    // At present, no skill has several of these attributes.
    const auto& attributes = TechTreeStore::Tables().skillEncounterAttributes[skill->skillId];
    // The cast keeps the fraction in the division: a chance of a quarter of `TRIGGER_SCALE` gives
    // 0.25. Without an attribute, "skill_chance" is not set.
    if (!attributes.empty())
        widgetData["skill_chance"] = LocalizationUtility::FormatPercentage(
            static_cast<float>(attributes.front()->triggerChance) / SkillEncounterAttribute::TRIGGER_SCALE);
    widgetData["skill_name"] = skill->name;
    widgetData["skill_detail"] = skill->style.Get("detail");
    widgetData["skill_icon_address"] = skill->style.Get("icon_address");
    SetDirty();
}

const Registration heroSkillDetailPopulator([](TypeRegistry& types) { types.Add<HeroSkillDetailPopulator>(); });

} // namespace Pellory
