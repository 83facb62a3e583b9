/*
 * Fills a bubble that explains one ability of a hero. `BuildArgs` packs the arguments,
 * `RuntimeSetup` unpacks them into members, and `StartRuntimePopulating` turns those members into
 * widget data. From there a skill and an attribute take separate paths: a skill gets a table of
 * its bonuses across levels, while an attribute needs only a name and a description.
 */
#include "game/heroes/ui/hero_ability_detail_populator.h"

#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/records/skill.h"
#include "game/research/records/attribute.h"
#include "runtime/format.h"
#include "ui/views/view_controller.h"

#include <algorithm>

namespace Pellory {
namespace {

DictionaryRef BonusesOf(const SkillLevel& level) {
    return level.style.Get("attributes").AsOrDefault<DictionaryRef>();
}

/// Returns one line for each bonus that the skill grants at its current level. The line contains the values of this
/// bonus at all levels.
ListRef BonusRows(const SkillLevel& current) {
    // Keyed by the level number in each record, not by the table's own key, so that the loop below
    // can count up from 1 whatever order the table has.
    Dictionary<int, DictionaryRef> bonusesByLevel;
    int highestLevel = 0;
    for (const auto& [rank, level] : TechTreeStore::Tables().skillLevels[current.skillId]) {
        if (!level)
            continue;
        bonusesByLevel.Set(level->level, BonusesOf(*level));
        highestLevel = std::max(highestLevel, level->level);
    }
    const ListRef rows;
    // Only bonuses of the current level get a row. A bonus that first appears at a higher level is
    // left out.
    for (const auto& [bonusName, currentValue] : BonusesOf(current)) {
        const ListRef values;
        // With a highest level of 3 and a current level of 2, each row gets three values, flagged
        // false, true, false.
        for (int level = 1; level <= highestLevel; ++level)
            values.Add(DictionaryRef{{"bonus_number", bonusesByLevel.Get(level).Get(bonusName).ToString()},
                                     {"is_current_level", level == current.level}});
        rows.Add(DictionaryRef{{"bonus_short_text", bonusName}, {"bonus_preview_list", values}});
    }
    return rows;
}

} // namespace

ListRef HeroAbilityDetailPopulator::BuildArgs(Vector3 worldPosition, bool isSkill, const std::string& abilityId,
                                              bool isLocked, std::optional<int> requiredTier,
                                              const Ref<SkillLevel>& skillLevel) {
    // The order must match `ReadArguments` in `RuntimeSetup`, which skips the position in first
    // place.
    return {worldPosition, isSkill, abilityId, isLocked, requiredTier, skillLevel};
}

Vector2 HeroAbilityDetailPopulator::GetPositionAsChildView(const ViewController& parent, const RectTransform& icon) {
    const Rect bounds = parent.GetComponent<RectTransform>()->LocalRect();
    const Vector2 position = BubblePopoverWidgetPopulator::GetPositionAsChildView(
        parent, icon.Node().Position(), {0, bounds.Min().y}, {0, bounds.Max().y - EXPECTED_HEIGHT});
    return {position.x, position.y + icon.LocalRect().height / 2};
}

void HeroAbilityDetailPopulator::RuntimeSetup(const ListRef& args) {
    BubblePopoverWidgetPopulator::RuntimeSetup(args);
    ReadArguments(args, std::ignore, isSkill, abilityId, isLocked, requiredTier, skillLevel);
}

void HeroAbilityDetailPopulator::StartRuntimePopulating() {
    // A locked skill shows no level, yet it still gets the upgrade preview.
    widgetData["should_show_level"] = isSkill && skillLevel && !isLocked;
    widgetData["should_show_upgrade_preview"] = isSkill;
    widgetData["is_locked"] = isLocked;
    if (isSkill)
        PopulateSkill();
    else
        PopulateAttribute();
    SetDirty();
}

void HeroAbilityDetailPopulator::PopulateSkill() {
    if (const Ref<Skill> skill = TechTreeStore::Tables().skills[abilityId])
        widgetData["name"] = skill->name;
    widgetData["unlock_info_text"] = requiredTier ? ToText(*requiredTier) : "";
    // Set before the early return, so that a skill without levels gets an empty list.
    widgetData["bonus_preview_list"] = skillLevel ? BonusRows(*skillLevel) : ListRef();
    if (!skillLevel)
        return;
    widgetData["detail"] = skillLevel->style.Get("detail");
    widgetData["level_number"] = skillLevel->level;
}

void HeroAbilityDetailPopulator::PopulateAttribute() {
    const Ref<AttributeView> attribute = AttributeTechTreeUtils::GetAttribute(abilityId);
    // Without a record or its style, the name and detail stay unset, but the caller still marks
    // the widget as dirty.
    if (!attribute || !attribute->style)
        return;
    widgetData["name"] = attribute->style->name;
    widgetData["detail"] = attribute->style->description;
}

const Registration heroAbilityDetailPopulator([](TypeRegistry& types) { types.Add<HeroAbilityDetailPopulator>(); });

} // namespace Pellory
