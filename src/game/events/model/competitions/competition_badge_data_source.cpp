/*
 * Keeps a badge count in step with the player's competition progress. Changes to the progress
 * dictionary or to the unfolding step are watched, and the count is then taken afresh from all
 * progress entries.
 */
#include "game/events/model/competitions/competition_badge_data_source.h"

#include "engine/data/type_registry.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/events/model/competitions/competition_instance_extension.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/model/competitions/user_competition_extension.h"

#include <algorithm>

namespace Pellory {

// `Observe` uses both stores through `Instance`, so both must exist first.
bool CompetitionBadgeDataSource::CanObserve() const {
    return CompetitionStore::TryInstance() && UnfoldingStore::TryInstance();
}

void CompetitionBadgeDataSource::Observe() {
    Watch(CompetitionStore::Instance().competitionProgresses);
    WatchUnfolding(UnfoldingStep::COMPETITION_CLIENT);
}

void CompetitionBadgeDataSource::UpdateBadgeCount() {
    // Returns without setting a count, so an earlier value would stay.
    if (!UnfoldingService::IsUnfolded(UnfoldingStep::COMPETITION_CLIENT))
        return;
    const auto hasCollectableRewards = [](const Ref<UserCompetition>& userCompetition) {
        const Ref<CompetitionInstance> instance = UserCompetitionExtension::GetCompetitionInstance(*userCompetition);
        // The order matters: the instance must be non-null before it is dereferenced. Progress
        // whose instance or definition is missing isn't counted.
        return instance && CompetitionInstanceExtension::GetCompetition(*instance) &&
               CompetitionInstanceExtension::HasStarted(*instance) &&
               UserCompetitionExtension::CanCollect(*userCompetition);
    };
    SetCount(static_cast<int>(
        std::ranges::count_if(CompetitionStore::Instance().competitionProgresses.Values(), hasCollectableRewards)));
}

// Adds the class to the type registry, since nothing here creates it directly.
const Registration competitionBadgeDataSource([](TypeRegistry& types) { types.Add<CompetitionBadgeDataSource>(); });

} // namespace Pellory
