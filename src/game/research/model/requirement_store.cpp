/*
 * Holds the player's requirement levels and the running researches, which arrive with the game
 * state or through the response hooks. Storing a requirement also removes a research that has
 * reached its level, and notes the id if the level can expire. A coroutine sleeps until the
 * earliest expiry date and then puts the expired record again, so that observers such as
 * `RequirementAttributeDriver` recalculate. Each update with an expiring requirement restarts this
 * coroutine.
 */
#include "game/research/model/requirement_store.h"

#include "app/achievements/achievement_controller.h"
#include "app/base_application.h"
#include "foundation/routines/coroutine_runner.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/records/game_state.h"
#include "game/core/stores/time_sync_store.h"
#include "game/research/model/requirement_attribute_driver.h"
#include "game/research/model/requirement_reward_detail_factory.h"
#include "game/research/model/requirement_timer_managers.h"
#include "game/research/model/research_notification_producer.h"
#include "game/research/model/research_speedup_token_consumption_controller.h"
#include "game/research/model/user_requirement_extension.h"
#include "game/research/ui/requirement_prerequisites.h"
#include "game/research/ui/research_toast_producer.h"

namespace Pellory {

RequirementStore::RequirementStore() {
    // Changes to these two observables are committed together.
    storeTrx.AddAll(userRequirements, researches);
    // The three hooks differ in scope: "user_requirements" changes only the ids it contains,
    // "researches" replaces the whole list, and "research" adds or replaces one entry.
    AddResponseHook("user_requirements", {this, &RequirementStore::ProcessUserRequirements});
    AddResponseHook("researches", {this, &RequirementStore::ProcessResearches});
    AddResponseHook("research", {this, &RequirementStore::OnSingleResearchUpdate});
    // The coroutine worked out its waiting time before the app was paused, so the time is worked
    // out again on resume.
    BaseApplication::Instance().OnApplicationResumed.Add({this, &RequirementStore::RestartExpiryCheck});

    AddStoreObserver<RequirementAttributeDriver>(*this);
    AddPrerequisiteGroup<RequirementPrerequisiteGroupFactory>(userRequirements);
    TimerTrackingController::RegisterTimerTrackerManager(New<ResearchTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<RequirementExpiryTimerTrackerManager>());
    SpeedupTokenConsumptionManager::RegisterSpeedupTokenController(TimerType::RESEARCH,
                                                                   New<ResearchSpeedupTokenConsumptionController>());
    RewardService::RegisterRewardTypeDetailFactory(RewardType::REQUIREMENT, New<RequirementRewardDetailFactory>());
    AddStoreObserver<ResearchNotificationProducer>(*this);
    PelloryToastManager::TryRegisterProducer(New<ResearchToastProducer>());
}

void RequirementStore::OnGameStateUpdate(const GameState& gameState) {
    // `ProcessResearches` clears and refills the dictionary, and the next step may remove entries
    // again. The transaction commits all of this together.
    const TransactionScope transaction(storeTrx);
    // The running researches must be stored first. `ProcessUserRequirements` then removes those whose level the player
    // has already reached.
    ProcessResearches(gameState.researches.value_or(std::vector<Ref<Research>>()));
    // Without this field, the stored requirements stay as they are, whereas missing researches
    // above clear the list.
    if (gameState.userRequirements)
        ProcessUserRequirements(*gameState.userRequirements);
}

// Merges `update` into the store. Ids that it doesn't contain keep their records, and a null
// record removes its id.
void RequirementStore::ProcessUserRequirements(const Dictionary<int, Ref<UserRequirement>>& update) {
    bool hasExpiringRequirement = false;
    for (const auto& [id, userRequirement] : update) {
        // The new record may be null or may no longer expire, so the id leaves the set first. It
        // is added again below if the new level can expire.
        expirableRequirements.Remove(id);
        if (!userRequirement) {
            userRequirements.Remove(id);
            continue;
        }
        userRequirements.Put(id, userRequirement);
        const Ref<Research> research = researches.Get(id);
        // `research->level` is the level being reached. A research to level 4 stays while the
        // record says 3, and goes when the record says 4.
        const bool isResearchCompleted = research && research->level == userRequirement->level;
        if (isResearchCompleted)
            researches.Remove(id);
        if (UserRequirementExtension::CanExpire(*userRequirement)) {
            expirableRequirements.Add(id);
            hasExpiringRequirement = true;
        }
    }
    // The new expiry date can be earlier than the one the coroutine is waiting for. One restart
    // after the loop covers all ids.
    if (hasExpiringRequirement)
        RestartExpiryCheck();
}

void RequirementStore::ProcessResearches(const std::vector<Ref<Research>>& runningResearches) {
    // The list is complete, so a research that it lacks is no longer running.
    researches.Clear();
    for (const Ref<Research>& research : runningResearches)
        researches.Put(research->researchId, research);
    ReportCountToAchievements();
}

void RequirementStore::OnSingleResearchUpdate(const Ref<Research>& research) {
    if (!research)
        return;
    researches.Put(research->researchId, research);
    ReportCountToAchievements();
}

// Reports how many researches are in the store at this moment, so callers must store their changes
// first. Without an `AchievementController`, nothing is reported.
void RequirementStore::ReportCountToAchievements() const {
    if (AchievementController* achievements = AchievementController::TryInstance())
        achievements->TryUnlock("academy_upgrade", researches.Count());
}

void RequirementStore::RestartExpiryCheck() {
    // A check that is still waiting needs no stop here. When it wakes and finds the set empty, it
    // ends by itself.
    if (expirableRequirements.IsEmpty())
        return;
    const CoroutineFunction check{this, &RequirementStore::CheckExpiredRequirements};
    // Without the stop, the old loop would keep running beside the new one.
    CoroutineRunner::Instance().StopCoroutine(check);
    CoroutineRunner::Instance().StartCoroutine(check);
}

Routine RequirementStore::CheckExpiredRequirements() {
    while (true) {
        int64_t nextExpiry = std::numeric_limits<int64_t>::max();
        // Iterates over a copy, because the loop removes ids from the set.
        for (const int64_t id : expirableRequirements.ToVector()) {
            const Ref<UserRequirement> userRequirement = userRequirements.Get(id);
            // `CanExpire` returns true only until the expiry date.
            const bool expiresLater = userRequirement && UserRequirementExtension::CanExpire(*userRequirement);
            if (expiresLater) {
                nextExpiry = std::min(nextExpiry, *userRequirement->expiryDate);
            } else {
                // Once removed, the id isn't visited on the next pass, so each expiry is announced
                // once.
                expirableRequirements.Remove(id);
                // Notifies the observers that the requirement has expired, although its record is unchanged.
                // `NotifyObservers` wouldn't do this while a transaction of the store is open.
                if (userRequirement)
                    userRequirements.Put(id, userRequirement, /*forceDiff=*/true);
            }
        }
        if (expirableRequirements.IsEmpty())
            co_return;
        // Waits by server time. With expiry dates 1000 and 1600 and a server time of 940, it
        // sleeps 60 seconds, handles the first, then sleeps about 600 more. If it wakes slightly
        // early, `CanExpire` is still true and the loop waits for the rest. `nextExpiry` is a real
        // date here, because the ids left in the set have set it.
        co_await Seconds(static_cast<float>(nextExpiry - TimeSyncStore::Instance().CurrentServerTimestamp()));
    }
}

} // namespace Pellory
