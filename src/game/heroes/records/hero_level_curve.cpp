/*
 * Places an experience total between two levels of a curve, merges partial updates into that
 * curve, and reads the value of a stat at a level. The curve's levels are optional, so both the
 * lookup and the update handle a curve that has none yet.
 */
#include "game/heroes/records/hero_level_curve.h"

#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Pellory {

void HeroLevelCurveItem::Describe(Fields<HeroLevelCurveItem>& fields) {
    fields.Add("level", &HeroLevelCurveItem::level)
        .Add("experience_required", &HeroLevelCurveItem::experienceRequired)
        .Add("active", &HeroLevelCurveItem::active);
}

void HeroLevelCurve::Describe(Fields<HeroLevelCurve>& fields) {
    fields.Add("level_curve_id", &HeroLevelCurve::levelCurveId).Add("levels", &HeroLevelCurve::levels);
}

HeroLevelRange HeroLevelCurve::GetLevelRangeForExperience(int64_t experience) const {
    Ref<HeroLevelCurveItem> previousLevel;
    for (int level = 1; levels && level <= levels->Count(); ++level) {
        const Ref<HeroLevelCurveItem> item = levels->Get(level);
        if (!item)
            continue;
        // If levels 1 to 3 begin at 0, 100 and 300, an experience of 150 gives lower level 2 and
        // upper level 3. Exactly 100 gives the same pair, because a level begins at its own value.
        // Below the first level, lowerLevel is null.
        if (experience < item->experienceRequired)
            return {.upperId = level, .upperLevel = item, .lowerId = level - 1, .lowerLevel = previousLevel};
        previousLevel = item;
    }
    // The loop has found no level that needs more experience.
    return HeroLevelRange::Empty();
}

void HeroLevelCurve::ApplyPartialUpdate(const Ref<HeroLevelCurve>& update) {
    if (!update)
        return;
    levelCurveId = update->levelCurveId;
    if (!update->levels) {
        // The new id has already been stored, and the existing levels stay as they are.
        Logging::LogWarning("Unexpected state: HeroLevelCurve levelCurveId {0} has no levels", levelCurveId);
        return;
    }
    if (!levels)
        levels.emplace();
    for (const auto& [level, item] : *update->levels) {
        // A null item removes the level just as an inactive one does. Levels that the update
        // doesn't mention are kept.
        if (item && item->active)
            levels->Set(level, item);
        else
            levels->Remove(level);
    }
}

int HeroLevelStat::GetValueForLevel(int level) const {
    if (const std::optional<float> value = AttributeTechTreeUtils::GetCurveValue(statCurveId, level))
        return SaturatingCast<int>(*value);
    Logging::LogError("Level {0} does not exist in attribute curve {1}", level, statCurveId);
    return 0;
}

void HeroLevelStat::Describe(Fields<HeroLevelStat>& fields) {
    fields.Add("hero_type", &HeroLevelStat::heroType)
        .Add("stat_curve_id", &HeroLevelStat::statCurveId)
        .Add("stat", &HeroLevelStat::stat)
        .Add("bonus_attribute_group", &HeroLevelStat::bonusAttributeGroup);
}

} // namespace Pellory
