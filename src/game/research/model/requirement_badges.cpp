#include "game/research/model/requirement_badges.h"

#include "engine/data/type_registry.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/inventory/model/player_balances.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {
namespace {

std::vector<Ref<AbstractTimerTracker>> ResearchTrackers() {
    std::vector<Ref<AbstractTimerTracker>> trackers;
    for (const int64_t id : RequirementStore::Instance().researches.Keys())
        trackers.push_back(TimerTrackingController::Instance().GetTracker(TimerType::RESEARCH, id));
    return trackers;
}

} // namespace

void ActionableRequirementBadgeDataSource::Describe(Fields<ActionableRequirementBadgeDataSource>& fields) {
    fields.Inherit<AbstractBadgeDataSource>().Add("requirementType",
                                                  &ActionableRequirementBadgeDataSource::requirementType);
}

bool ActionableRequirementBadgeDataSource::CanObserve() const {
    return RequirementStore::TryInstance() && UnfoldingStore::TryInstance();
}

void ActionableRequirementBadgeDataSource::Observe() {
    // Observes the player's balances, too, because the badge also depends on what the player can pay for.
    Watch(RequirementStore::Instance().userRequirements, PlayerBalances);
    if (requirementType == RequirementType::RESEARCH) {
        // These are the running researches. The badge also shows that one of them can be completed.
        Watch(RequirementStore::Instance().researches);
        WatchUnfolding(UnfoldingStep::RESEARCH);
    }
    RequirementTypeExtension::ObservePrerequisites(requirementType, RecountCallback());
}

void ActionableRequirementBadgeDataSource::UpdateBadgeCount() {
    std::vector<Ref<AbstractTimerTracker>> trackers;
    if (requirementType == RequirementType::RESEARCH) {
        // Until the player has unlocked research, the badge has no count yet.
        if (!UnfoldingService::IsUnfolded(UnfoldingStep::RESEARCH))
            return;
        trackers = ResearchTrackers();
    }
    // Updates the badge again when a research has ended, for example.
    WatchTimers(trackers);
    const bool canCompleteAny = std::ranges::any_of(trackers, &AbstractTimerTracker::IsReadyToComplete);
    SetCount(canCompleteAny || RequirementUserDataUtils::ExistsActionableRequirement(requirementType) ? 1 : 0);
}

void ResearchTimerMenuButtonBadgeDataSource::Observe() {
    // Observes `userRequirements`, too, because the player's perks can add a research slot for a limited time.
    Watch(RequirementStore::Instance().researches, RequirementStore::Instance().userRequirements);
    WatchUnfolding(UnfoldingStep::RESEARCH);
}

void ResearchTimerMenuButtonBadgeDataSource::UpdateBadgeCount() {
    // Until the player has unlocked research, the badge has no count yet.
    if (!UnfoldingService::IsUnfolded(UnfoldingStep::RESEARCH))
        return;
    const std::vector<Ref<AbstractTimerTracker>> trackers = ResearchTrackers();
    WatchTimers(trackers);

    const int slots = RequirementUserDataUtils::GetResearchSlotCount();
    const int runningCount = static_cast<int>(trackers.size());
    int freeSlots = std::max(slots - runningCount, 0);
    // Once everything is researched, the player can't use the free slots.
    if (freeSlots > 0 && RequirementUserDataUtils::CompletedAllResearches())
        freeSlots = 0;
    SetCount(freeSlots + static_cast<int>(std::ranges::count_if(trackers, &AbstractTimerTracker::IsActionable)));
}

const Registration requirementBadges([](TypeRegistry& types) {
    types.Add<ActionableRequirementBadgeDataSource>().Add<ResearchTimerMenuButtonBadgeDataSource>();
});

} // namespace Pellory
