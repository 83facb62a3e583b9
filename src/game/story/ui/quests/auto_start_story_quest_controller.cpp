#include "game/story/ui/quests/auto_start_story_quest_controller.h"

#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "game/boot/pellory_application.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "game/story/ui/quests/story_quest_prerequisites.h"
#include "game/story/ui/quests/story_quest_service.h"
#include "observation/prerequisites/prerequisite_service.h"

namespace Pellory {
namespace {

/// Some quests can only start a certain time after another quest. This is the shortest wait, in seconds, before the
/// client checks again whether that time has passed. The check uses the device's clock, which may be a little behind
/// the server's clock.
constexpr double leastAgeWait = 1;

Ref<BasicPrerequisite> AgePrerequisiteOf(const StoryQuest& quest) {
    return quest.startingPrerequisites
               ? quest.startingPrerequisites->prerequisites.Get(StoryQuestPrerequisiteGroups::QUEST_AGES)
                     .As<BasicPrerequisite>()
               : nullptr;
}

/// Returns when the quest was last started, or null. Reads the date from the quest's result, which still exists after
/// the server has deleted the quest instance.
std::optional<int64_t> LastStartDateOf(int questId) {
    const Ref<StoryQuestResult> result = StoryQuestStore::Instance().storyQuestResults.Get(questId);
    return result ? result->lastStartedDate : std::nullopt;
}

} // namespace

void AutoStartStoryQuestController::OnEnable() {
    if (BaseApplication* application = BaseApplication::TryInstance())
        application->OnApplicationResumed.Add(StartQuestsCallback());
}

void AutoStartStoryQuestController::OnDisable() {
    if (BaseApplication* application = BaseApplication::TryInstance())
        application->OnApplicationResumed.Remove(StartQuestsCallback());
}

void AutoStartStoryQuestController::OnStart() {
    StoryQuestStore& store = StoryQuestStore::Instance();
    store.storyQuestInstances.Observe(StartQuestsCallback());
    store.storyQuestResults.Observe(StartQuestsCallback());
    // The age of a quest is the time since its last start, which its result contains. Other quests may have to wait for
    // a certain age.
    store.storyQuestResults.Observe({this, &AutoStartStoryQuestController::ObserveStoryQuestAges});
    StartStoryQuests();
    ObserveStoryQuestAges();
}

void AutoStartStoryQuestController::StartStoryQuests() {
    // `TryToStart` observes the cooldowns and prerequisites again if it sends no request. After a request, this
    // function runs again.
    cooldownObservations.Clear();
    PrerequisiteService::RemoveObservation(StartQuestsCallback());
    // Start nothing while the game restarts. The server's answers may still arrive then.
    if (PelloryApplication::IsRestarting() || areQuestsAutoStarting)
        return;
    areQuestsAutoStarting = true;
    StartRoutine(TryToStart());
}

Routine AutoStartStoryQuestController::TryToStart() {
    // Wait longer after each failure, for example if the server doesn't start a quest. End the wait early if other
    // quests can start in the meantime.
    const std::vector<int> dueQuestIds = StoryQuestService::DueQuestIds();
    float secondsLeft = startQuestsBackoff.Current();
    while (secondsLeft > 0 && StoryQuestService::DueQuestIds() == dueQuestIds) {
        co_await RealSeconds(std::min(secondsLeft, 1.0f));
        --secondsLeft;
    }
    startQuestsBackoff.MoveNext();
    const bool isRequestSent =
        StoryQuestService::AutoStartUserStoryQuests({this, [this] { OnAttemptEnded(/*wasSuccessful=*/true); }},
                                                    {this, [this] { OnAttemptEnded(/*wasSuccessful=*/false); }});
    if (isRequestSent)
        co_return;
    // No request was sent, in most cases because no quest is due. Observe the cooldowns and prerequisites that may
    // change this.
    startQuestsBackoff.Reset();
    areQuestsAutoStarting = false;
    StartObservingCooldownTimers();
    StoryQuestListPopulatorUtils::ObserveStartStoryQuestRequirements(StartQuestsCallback());
}

void AutoStartStoryQuestController::OnAttemptEnded(bool wasSuccessful) {
    if (wasSuccessful)
        startQuestsBackoff.Reset();
    areQuestsAutoStarting = false;
    if (!IsDestroyed())
        StartStoryQuests();
}

void AutoStartStoryQuestController::StartObservingCooldownTimers() {
    for (const auto& [id, quest] : TechTreeStore::Tables().storyQuests) {
        if (StoryQuestExtension::IsCurrentCycleInCooldown(*quest))
            TimerObservations::ObserveState(cooldownObservations, *StoryQuestExtension::GetCooldownTimerTracker(*quest),
                                            {this, &AutoStartStoryQuestController::OnCooldownTimerUpdate});
    }
}

void AutoStartStoryQuestController::OnCooldownTimerUpdate(TimerState timerState) {
    if (timerState != TimerState::STATE_RUNNING)
        StartStoryQuests();
}

void AutoStartStoryQuestController::ObserveStoryQuestAges() {
    if (storyQuestAgesRoutine)
        storyQuestAgesRoutine->Stop();
    storyQuestAgesRoutine = StartRoutine(CheckStoryQuestAges());
}

Routine AutoStartStoryQuestController::CheckStoryQuestAges() {
    while (const std::optional<double> secondsLeft = SecondsUntilAgePrerequisiteIsMet()) {
        co_await RealSeconds(std::max(*secondsLeft, leastAgeWait));
        StartStoryQuests();
    }
}

std::optional<double> AutoStartStoryQuestController::SecondsUntilAgePrerequisiteIsMet() {
    const double now = TimeSyncStore::Instance().CurrentServerTimestamp();
    std::optional<double> shortest;
    for (const auto& [id, quest] : TechTreeStore::Tables().storyQuests) {
        // `IsAvailable` doesn't check the prerequisites, so the wait may already be over.
        if (!StoryQuestExtension::IsAvailable(*quest, /*treatAutoStartingQuestsAsAvailable=*/true))
            continue;
        // This prerequisite contains the id of the other quest, and the number of seconds that must have passed since
        // its start.
        const Ref<BasicPrerequisite> agePrerequisite = AgePrerequisiteOf(*quest);
        const std::optional<int64_t> otherQuestStart =
            agePrerequisite ? LastStartDateOf(agePrerequisite->prerequisiteId.value_or(-1)) : std::nullopt;
        if (!otherQuestStart)
            continue;
        const double secondsLeft = static_cast<double>(*otherQuestStart) + agePrerequisite->operand.value_or(0) - now;
        shortest = std::min(secondsLeft, shortest.value_or(secondsLeft));
    }
    return shortest;
}

const Registration autoStartStoryQuestController([](TypeRegistry& types) {
    types.Add<AutoStartStoryQuestController>();
});

} // namespace Pellory
