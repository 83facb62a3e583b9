/*
 * Merges competition data from the server into two dictionaries that share their keys, one for
 * instances and one for the player's progress. The data comes either as part of the game state or
 * through the response hooks, and both ways end in the same two update functions. An update
 * touches only the entries that it names. The constructor also registers the timer managers, which
 * watch `competitionInstances` and so follow these merges.
 */
#include "game/events/model/competitions/competition_store.h"

#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/records/game_state.h"
#include "game/events/model/competitions/competition_timers.h"
#include "game/events/ui/competitions/competition_prerequisites.h"

namespace Pellory {

CompetitionStore::CompetitionStore() {
    storeTrx.AddAll(competitionInstances, competitionProgresses);
    AddResponseHook("competition_instances", {this, &CompetitionStore::OnCompetitionInstancesUpdate});
    AddResponseHook("competition_progresses", {this, &CompetitionStore::OnCompetitionProgressesUpdate});

    TimerTrackingController::RegisterTimerTrackerManager(New<UpcomingCompetitionTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<CompetitionTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<CompetitionRewardTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<CompetitionCooldownTimerTrackerManager>());
    // Both groups depend on the instances, and not on the player's progress.
    AddPrerequisiteGroup<CompetitionsActivePrerequisiteGroupFactory>(competitionInstances);
    AddPrerequisiteGroup<CompetitionsProgressionActivePrerequisiteGroupFactory>(competitionInstances);
}

void CompetitionStore::OnGameStateUpdate(const GameState& gameState) {
    // Instances go first. A null instance also removes the progress with its id, so in the other
    // order it would drop progress that the same game state has just brought.
    if (gameState.competitionInstances)
        OnCompetitionInstancesUpdate(*gameState.competitionInstances);
    if (gameState.competitionProgresses)
        OnCompetitionProgressesUpdate(*gameState.competitionProgresses);
}

void CompetitionStore::OnCompetitionInstancesUpdate(const Dictionary<int64_t, Ref<CompetitionInstance>>& update) {
    const TransactionScope transaction(storeTrx); // Includes both dictionaries.
    for (const auto& [id, instance] : update) {
        if (instance) {
            competitionInstances.Put(id, instance);
            // The date only moves forward: if it is 200, an instance dated 150 leaves it at 200.
            // Removals don't change it.
            lastInstanceUpdatedDate = std::max(lastInstanceUpdatedDate, instance->lastUpdatedDate);
        } else {
            competitionInstances.Remove(id);
            // Progress is stored under the id of its instance. Without this line it would stay
            // behind, and `GetCompetitionInstance` would find nothing for it.
            competitionProgresses.Remove(id);
        }
    }
}

void CompetitionStore::OnCompetitionProgressesUpdate(const Dictionary<int64_t, Ref<UserCompetition>>& update) {
    const TransactionScope transaction(competitionProgresses);
    for (const auto& [id, userCompetition] : update) {
        if (!userCompetition) {
            competitionProgresses.Remove(id);
            continue;
        }
        // Ignores an outdated answer, which contains fewer collected reward levels than the store. But if the player
        // now takes part with another crew, they begin anew, and fewer levels are correct. `participantId` has changed
        // in this case.
        const Ref<UserCompetition> storedCompetition = competitionProgresses.Get(id);
        // With 3 levels stored, an answer with 2 for the same participant is dropped. An answer
        // with 3 is stored, because other fields, such as the score, may be newer.
        const bool isOutdated = storedCompetition &&
                                userCompetition->participantId == storedCompetition->participantId &&
                                userCompetition->levelsCollected.size() < storedCompetition->levelsCollected.size();
        if (!isOutdated)
            competitionProgresses.Put(id, userCompetition);
    }
}

} // namespace Pellory
