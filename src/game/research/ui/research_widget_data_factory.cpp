/*
 * Turns requirements, their categories and the player's progress into the dictionaries that views
 * display. PopulateResearch does the main work: it writes the static description first, then the
 * state computed from the player's record, the research store and the timer. PopulateEmptyResearch
 * is its counterpart for a missing research, and PopulateResearchNode chooses between the two. The
 * remaining functions describe a category, or a requirement level that is given as a reward. They
 * write into the caller's dictionary, so the order of writes decides which value wins.
 */
#include "game/research/ui/research_widget_data_factory.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/common_widget_data_factory.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/research/model/user_requirement_extension.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

constexpr const char* noTime = "-";

// Null if the requirement is unknown, and callers also treat a missing level as null. Both reward
// functions below rely on this instead of checking the two steps themselves.
Ref<RequirementLevel> LevelOf(int requirementId, int level) {
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(requirementId);
    return requirement ? requirement->levels.Get(level) : nullptr;
}

// The time is computed from the level and its requirement together. It is rounded up, so the text
// doesn't promise less time than the research takes.
std::string UpgradeTimeText(const RequirementLevel& level, const Requirement& requirement) {
    const int seconds = RequirementLevelExtension::GetComputedResearchTime(level, requirement);
    return LocalizationUtility::FormatTimeSpan(TimeSpan::FromSeconds(seconds), /*alwaysShowsHours=*/true,
                                               /*shorten=*/true,
                                               /*roundUp=*/true);
}

// Writes the defaults first and copies the tables' values over them. "is_special" is therefore
// false unless the tables say otherwise.
void PopulateDescription(const DictionaryRef& data, const Requirement& requirement) {
    data["is_special"] = false;
    data["name_text"] = requirement.name;
    data["description_text"] = requirement.description;
    data["max_tier_number"] = requirement.maxLevel;
    // The tables can replace these values, and add others such as the icons.
    requirement.widgetData.CopyTo(data);

    // Looks in the tables and not in `data`, which may be reused and still hold the icon of an
    // earlier update. A missing and an empty address are treated alike: the icon is disabled and
    // its address cleared.
    const bool hasSubIcon = !requirement.widgetData.Get("sub_icon_address").AsOrDefault<std::string>().empty();
    data["sub_icon_address_enabled"] = hasSubIcon;
    if (!hasSubIcon)
        data["sub_icon_address"] = nullptr;
}

} // namespace

// The description comes first because it copies the tables' values, so the computed state below
// wins if a key is in both.
DictionaryRef ResearchWidgetDataFactory::PopulateResearch(const DictionaryRef& data, const Requirement& requirement,
                                                          const TimerWidgetPopulator::Callbacks& callbacks) {
    PopulateDescription(data, requirement);

    // For a research that the player has never done, this is a new record at level 0.
    const Ref<UserRequirement> userRequirement = RequirementUserDataUtils::GetUserRequirementSafe(requirement.id);
    const Ref<RequirementLevel> nextLevel = UserRequirementExtension::GetNextRequirementLevel(*userRequirement);
    // Includes the cost, so this is false if the player can't pay, even when all other conditions
    // are met.
    const bool canStart = UserRequirementExtension::CanStartUpgrade(*userRequirement, /*includeCost=*/true);
    const bool isLocked = UserRequirementExtension::IsLocked(*userRequirement);
    // A research counts as ongoing while it is in the store. The tracker is looked up only then,
    // and the timer data is otherwise built from a null tracker.
    const bool isOngoing = RequirementStore::Instance().researches.Get(requirement.id) != nullptr;
    const Ref<AbstractTimerTracker> tracker =
        isOngoing ? TimerTrackingController::Instance().GetTracker(TimerType::RESEARCH, requirement.id) : nullptr;

    data["current_tier_number"] = userRequirement->level;
    // Written even without a next level. If 5 is the last level, a player at 5 gets current 5,
    // next 6 and "is_max_tier" true.
    data["next_tier_number"] = userRequirement->level + 1;
    data["can_start_upgrade"] = canStart;
    data["is_max_tier"] = !nextLevel;
    data["is_locked"] = isLocked;
    data["upgrade_time_text"] = nextLevel ? UpgradeTimeText(*nextLevel, requirement) : noTime;
    // `PopulateDescription` has set "is_special".
    data["is_special_and_unlocked"] = data.Get("is_special").AsOrDefault<bool>() && !isLocked;
    data["is_ongoing"] = isOngoing;
    data["timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker, callbacks);
    data["navigation_link_params"] =
        DictionaryRef{{"category_id", ToText(requirement.category)}, {"research_id", ToText(requirement.id)}};
    // Highlights a research that can be started and one that has no further level, but not while
    // it is running. One that is neither startable nor finished stays plain.
    data["is_level_highlighted"] = !isOngoing && (canStart || !nextLevel);
    return data;
}

// Overwrites the listed keys so that a reused dictionary doesn't keep showing another research.
// Keys outside these lists, such as "navigation_link_params", are left as they are.
DictionaryRef ResearchWidgetDataFactory::PopulateEmptyResearch(const DictionaryRef& data) {
    for (const char* key : {"is_special", "can_start_upgrade", "sub_icon_address_enabled", "is_locked", "is_max_tier",
                            "is_special_and_unlocked", "is_level_highlighted", "is_ongoing"})
        data[key] = false;
    for (const char* key : {"name_text", "description_text", "main_icon_address", "sub_icon_address"})
        data[key] = "";
    for (const char* key : {"current_tier_number", "next_tier_number", "max_tier_number"})
        data[key] = 0;
    data["upgrade_time_text"] = noTime;
    data["timer"] = TimerWidgetPopulator::PopulateWidgetData(Ref<AbstractTimerTracker>());
    return data;
}

// Starts from a new dictionary and passes no callbacks for the timer. A null requirement still
// gives a complete cell with "is_visible" false, but without "on_tierup_params".
DictionaryRef ResearchWidgetDataFactory::PopulateResearchNode(const Ref<Requirement>& requirement) {
    const DictionaryRef node =
        requirement ? PopulateResearch(/*data=*/{}, *requirement) : PopulateEmptyResearch(/*data=*/{});
    node["is_visible"] = requirement != nullptr;
    if (requirement)
        node["on_tierup_params"] = ListRef{requirement->id};
    return node;
}

// `category` must not be null, as it is dereferenced at once. With 3 of 12 researches completed,
// the view gets the numbers 3 and 12 and a progress made from the same pair.
DictionaryRef ResearchWidgetDataFactory::PopulateResearchCategory(const DictionaryRef& data,
                                                                  const Ref<RequirementCategory>& category) {
    const int categoryId = category->category;
    const int completedCount = RequirementUserDataUtils::GetRequirementCompletionCountForCategory(categoryId);
    const int requirementCount = RequirementTechTreeUtils::GetRequirementsByCategory(categoryId).Count();
    data["name_text"] = category->name;
    data["description_text"] = category->description;
    data["completion_current_number"] = completedCount;
    data["completion_max_number"] = requirementCount;
    data["completion_progress"] = CommonWidgetDataFactory::Progress(completedCount, requirementCount);
    data["is_locked"] = !RequirementCategoryExtension::PrerequisitesMet(category);
    data["actionable_research_count"] = RequirementUserDataUtils::GetActionableRequirementCountInCategory(categoryId);
    // Copied last, so here the tables can replace any value written above, unlike in
    // PopulateResearch.
    category->widgetData.CopyTo(data);
    return data;
}

// Returns without touching `data` if the level is missing or has no expiry, so values that the
// caller set before stay in place.
void RequirementWidgetDataFactory::PopulateRequirementReward(const DictionaryRef& data, int requirementId, int level) {
    const Ref<RequirementLevel> grantedLevel = LevelOf(requirementId, level);
    if (!grantedLevel || !grantedLevel->expiryDurationSeconds)
        return;
    data["has_reward_value"] = true;
    data["reward_value_text"] =
        LocalizationUtility::FormatAbbreviatedTimeSpanFromSeconds(*grantedLevel->expiryDurationSeconds);
}

// Unlike the function above, this one writes both keys in every case. An unknown level gives an
// empty list and "has_attributes" false.
void RequirementWidgetDataFactory::PopulateRequirementRewardAttributes(const DictionaryRef& data, int requirementId,
                                                                       int level) {
    const Ref<RequirementLevel> grantedLevel = LevelOf(requirementId, level);
    const ListRef cells =
        grantedLevel ? AttributeWidgetDataFactory::PopulateAttributeList(grantedLevel->attributes) : ListRef();
    data["attribute_list"] = cells;
    data["has_attributes"] = !cells.IsEmpty();
}

} // namespace Pellory
