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
    storeTrx.AddAll(userRequirements, researches);
    AddResponseHook("user_requirements", {this, &RequirementStore::ProcessUserRequirements});
    AddResponseHook("researches", {this, &RequirementStore::ProcessResearches});
    AddResponseHook("research", {this, &RequirementStore::OnSingleResearchUpdate});
    BaseApplication::Instance().OnApplicationResumed.Add({this, &RequirementStore::RestartExpiryCheck});

    New<RequirementAttributeDriver>(*this)->OnStoreSetup();
    AddPrerequisiteGroup<RequirementPrerequisiteGroupFactory>(userRequirements);
    TimerTrackingController::RegisterTimerTrackerManager(New<ResearchTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<RequirementExpiryTimerTrackerManager>());
    SpeedupTokenConsumptionManager::RegisterSpeedupTokenController(TimerType::RESEARCH,
                                                                   New<ResearchSpeedupTokenConsumptionController>());
    RewardService::RegisterRewardTypeDetailFactory(RewardType::REQUIREMENT, New<RequirementRewardDetailFactory>());
    New<ResearchNotificationProducer>(*this)->OnStoreSetup();
    PelloryToastManager::TryRegisterProducer(New<ResearchToastProducer>());
}

void RequirementStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    // The running researches must be stored first. `ProcessUserRequirements` then removes those whose level the player
    // has already reached.
    ProcessResearches(gameState.researches.value_or(std::vector<Ref<Research>>()));
    if (gameState.userRequirements)
        ProcessUserRequirements(*gameState.userRequirements);
}

void RequirementStore::ProcessUserRequirements(const Dictionary<int, Ref<UserRequirement>>& update) {
    bool bringsExpiry = false;
    for (const auto& [id, held] : update) {
        expirableRequirements.Remove(id);
        if (!held) {
            userRequirements.Remove(id);
            continue;
        }
        userRequirements.Put(id, held);
        if (const Ref<Research> research = researches.Get(id); research && research->level == held->level)
            researches.Remove(id);
        if (UserRequirementExtension::CanExpire(*held))
            bringsExpiry = expirableRequirements.Add(id);
    }
    if (bringsExpiry)
        RestartExpiryCheck();
}

void RequirementStore::ProcessResearches(const std::vector<Ref<Research>>& running) {
    researches.Clear();
    for (const Ref<Research>& research : running)
        researches.Put(research->researchId, research);
    ReportResearchCount();
}

void RequirementStore::OnSingleResearchUpdate(const Ref<Research>& research) {
    if (!research)
        return;
    researches.Put(research->researchId, research);
    ReportResearchCount();
}

void RequirementStore::ReportResearchCount() const {
    if (AchievementController* achievements = AchievementController::TryInstance())
        achievements->TryUnlock("academy_upgrade", researches.Count());
}

void RequirementStore::RestartExpiryCheck() {
    if (expirableRequirements.IsEmpty())
        return;
    const CoroutineFunction check{this, &RequirementStore::CheckExpiredRequirements};
    CoroutineRunner::Instance().StopCoroutine(check);
    CoroutineRunner::Instance().StartCoroutine(check);
}

Routine RequirementStore::CheckExpiredRequirements() {
    while (!expirableRequirements.IsEmpty()) {
        int64_t nextExpiry = std::numeric_limits<int64_t>::max();
        for (const int64_t id : expirableRequirements.ToVector()) {
            const Ref<UserRequirement> held = userRequirements.Get(id);
            if (held && UserRequirementExtension::CanExpire(*held)) {
                nextExpiry = std::min(nextExpiry, *held->expiryDate);
            } else {
                expirableRequirements.Remove(id);
                // The requirement has expired. Stores its record again to notify the observers, because
                // `NotifyObservers` does nothing while the store's transaction is open.
                if (held)
                    userRequirements.Put(id, held, true);
            }
        }
        co_await Seconds(static_cast<float>(nextExpiry - TimeSyncStore::Instance().CurrentServerTimestamp()));
    }
}

} // namespace Pellory
