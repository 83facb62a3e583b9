/*
 * Feeds the research and requirement expiry timers from the requirement store. `StartObserving`
 * names the dictionaries to watch, and `RefreshTimers` passes the current entries on together with
 * the member that identifies each timer. Both managers take a timer's name and widget data from
 * the requirement tables.
 */
#include "game/research/model/requirement_timer_managers.h"

#include "game/common/timers/timer_store.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"

namespace Pellory {
namespace {

TimerModelAssetInfo AssetInfoOf(int64_t requirementId) {
    constexpr const char* sound = "stinger.research.complete";
    // Cloning gives the timer its own widget data instead of the table's. If the requirement isn't
    // found, the timer still gets the sound, with an empty name.
    if (const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(requirementId))
        return {requirement->name, requirement->widgetData.Clone(), sound};
    return {{}, {}, sound};
}

} // namespace

void ResearchTimerTrackerManager::StartObserving() {
    Watch(RequirementStore::Instance().researches);
    Watch(TimerStore::Instance().userHelpRequests);
}

void ResearchTimerTrackerManager::RefreshTimers() {
    UpdateTimerType(TimerType::RESEARCH, RequirementStore::Instance().researches, &Research::researchId);
}

bool ResearchTimerTrackerManager::GetCurrentAvailableState(TimerType) const {
    return RequirementStore::Instance().researches.IsEmpty();
}

std::optional<TimerModelAssetInfo> ResearchTimerTrackerManager::GetTimerModelAssetInfo(TimerType, int64_t id) {
    return AssetInfoOf(id);
}

void RequirementExpiryTimerTrackerManager::StartObserving() {
    Watch(RequirementStore::Instance().userRequirements);
}

void RequirementExpiryTimerTrackerManager::RefreshTimers() {
    // The expiry trackers are requested by requirement id elsewhere, so this member must stay the
    // same.
    UpdateTimerType(TimerType::REQUIREMENT_EXPIRY, RequirementStore::Instance().userRequirements,
                    &UserRequirement::requirementId);
}

std::optional<TimerModelAssetInfo> RequirementExpiryTimerTrackerManager::GetTimerModelAssetInfo(TimerType, int64_t id) {
    return AssetInfoOf(id);
}

} // namespace Pellory
