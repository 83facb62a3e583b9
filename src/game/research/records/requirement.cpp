/*
 * Registers the fields of requirements, their levels and their categories, and defines how
 * categories are compared. A requirement holds its levels in a map, while it refers to its
 * category only by type and number. The header merely forward-declares the rewards and
 * prerequisite sets, so their full definitions are included here, where the fields that refer to
 * them are registered.
 */
#include "game/research/records/requirement.h"

#include "game/common/records/reward.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "runtime/without_nulls.h"

namespace Pellory {

// The four resource costs are separate fields, while item costs share one map.
// `important_attributes` is a set of names without amounts. The required land and the expiry
// duration are optional, so a missing value differs from 0.
void RequirementLevel::Describe(Fields<RequirementLevel>& fields) {
    fields.Add("prerequisites", &RequirementLevel::prerequisites)
        .Add("description", &RequirementLevel::description)
        .Add("attributes", &RequirementLevel::attributes)
        .Add("important_attributes", &RequirementLevel::importantAttributes)
        .Add("rewards", &RequirementLevel::rewards)
        .Add("cost_res1", &RequirementLevel::costRes1)
        .Add("cost_res2", &RequirementLevel::costRes2)
        .Add("cost_res3", &RequirementLevel::costRes3)
        .Add("cost_res4", &RequirementLevel::costRes4)
        .Add("cost_counter_unit", &RequirementLevel::costCounterUnit)
        .Add("research_time", &RequirementLevel::researchTime)
        .Add("required_land_id", &RequirementLevel::requiredLandId)
        .Add("expiry_duration_seconds", &RequirementLevel::expiryDurationSeconds);
}

// Only `levels` is registered through `WithoutNulls`. The map is keyed by level number, and
// `UserRequirementExtension` relies on this when it looks up the current level or the next one.
void Requirement::Describe(Fields<Requirement>& fields) {
    fields.Add("id", &Requirement::id)
        .Add("type", &Requirement::type)
        .Add("category", &Requirement::category)
        .Add("sort_rank", &Requirement::sortRank)
        .Add("name", &Requirement::name)
        .Add("description", &Requirement::description)
        .Add("max_level", &Requirement::maxLevel)
        .Add("active", &Requirement::active)
        .Add("row", &Requirement::row)
        .Add("column", &Requirement::column)
        .Add("low_horizontal", &Requirement::lowHorizontal)
        .Add("invisible", &Requirement::invisible)
        .Add("widget_data", &Requirement::widgetData)
        .Add<WithoutNulls>("levels", &Requirement::levels);
}

// The cast yields null for an object of another type, which makes the result false instead of
// failing. `GetHashCode` uses the same two fields, so the two functions must change together, or
// equal categories could get different hashes.
bool RequirementCategory::Equals(const Object& other) const {
    const auto* counterpart = dynamic_cast<const RequirementCategory*>(&other);
    return counterpart && type == counterpart->type && category == counterpart->category;
}

// This order doesn't agree with `Equals`. Two categories with the numbers 1 and 2 and the same
// rank compare as 0 without being equal, so a result of 0 must not be used to detect duplicates.
int RequirementCategory::CompareTo(const RequirementCategory& other) const {
    return Compare(sortRank, other.sortRank);
}

// The category's prerequisites apply in addition to those of each level:
// `UserRequirementExtension::IsLocked` checks them first, and unmet ones lock the requirement
// whatever its next level needs.
void RequirementCategory::Describe(Fields<RequirementCategory>& fields) {
    fields.Add("type", &RequirementCategory::type)
        .Add("category", &RequirementCategory::category)
        .Add("sort_rank", &RequirementCategory::sortRank)
        .Add("name", &RequirementCategory::name)
        .Add("description", &RequirementCategory::description)
        .Add("active", &RequirementCategory::active)
        .Add("prerequisites", &RequirementCategory::prerequisites)
        .Add("unfolding_level", &RequirementCategory::unfoldingLevel)
        .Add("widget_data", &RequirementCategory::widgetData);
}

} // namespace Pellory
