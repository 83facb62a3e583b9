#include "game/story/model/tutorial/tutorial_service.h"

#include "app/storage/base_user_key_value_storage.h"
#include "engine/frame/routine.h"
#include "game/core/stores/time_sync_store.h"
#include "game/story/model/tutorial/tutorial_api.h"
#include "game/story/model/tutorial/tutorial_store.h"
#include "game/story/records/tutorial_hook.h"
#include "net/exponential_backoff.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Pellory {
namespace {

using StageKey = std::pair<int, int>;

HashSet<StageKey> startingTutorialStages;
HashSet<StageKey> completingTutorialStages;

// The sets contain the tutorial stages whose start or completion is being reported to the server. Clear them at a
// restart, because it drops these reports. Otherwise, the stages could never be reported again.
const ResetOnRestart resetReports([] {
    startingTutorialStages.Clear();
    completingTutorialStages.Clear();
});

/// A report about one stage, which is sent again after each failure.
struct Report {
    /// The function of `TutorialAPI` that reports the start or the completion.
    decltype(&TutorialAPI::ReportTutorialStage) call;
    HashSet<StageKey>* stagesInFlight;
    StageKey stage;
    RemoteSuccessCallback<> success;
    RemoteFailureCallback<> failure;
    /// The delays are 1, 2, 4 and so on, up to 60 seconds. The first is `ExponentialBackoff::MIN_BACKOFF`.
    ExponentialBackoff retryDelay{/*baseValue=*/0, /*multiplier=*/2, /*max=*/60};
};

void SendReport(const Report& report);

Routine SendReportAgain(Report report) {
    co_await RealSeconds(report.retryDelay.MoveNext());
    SendReport(report);
}

void SendReport(const Report& report) {
    const auto onAccepted = [report](const Value& data) {
        report.stagesInFlight->Remove(report.stage);
        report.success(data);
    };
    const auto onFailed = [report](const Value& data, const std::string& message) {
        RunningRoutine::Start(&TutorialStore::Instance(), SendReportAgain(report));
        report.failure(data, message);
    };
    // The client itself doesn't repeat a call that the server has refused. So `onFailed` sends the report again.
    const auto& [track, stage] = report.stage;
    report.call(track, stage, onAccepted, onFailed, /*retry=*/true);
}

void BeginReport(const Report& report) {
    const bool isNew = report.stagesInFlight->Add(report.stage);
    if (isNew)
        SendReport(report);
}

std::optional<int64_t> ExpiryOf(const TutorialCheckpointHook& hook) {
    if (!hook.expireAfterMinutes)
        return std::nullopt;
    return SaturatingCast<int64_t>(TimeSyncStore::Instance().CurrentServerTimestamp() +
                                   *hook.expireAfterMinutes * 60.0);
}

void AddShownConversation(TutorialStore::ShownConversations& shown, const TutorialConversation& conversation) {
    std::vector<int>& subSteps = shown[conversation.tutorialTrack][conversation.tutorialStage];
    if (std::ranges::find(subSteps, conversation.tutorialSubStep) == subSteps.end())
        subSteps.push_back(conversation.tutorialSubStep);
}

} // namespace

void TutorialService::ReportTutorialStageStart(int track, int stage, RemoteSuccessCallback<> success,
                                               RemoteFailureCallback<> failure) {
    BeginReport({&TutorialAPI::ReportTutorialStageStart, &startingTutorialStages, {track, stage}, success, failure});
}

void TutorialService::ReportTutorialStage(int track, int stage, RemoteSuccessCallback<> success,
                                          RemoteFailureCallback<> failure) {
    BeginReport({&TutorialAPI::ReportTutorialStage, &completingTutorialStages, {track, stage}, success, failure});
}

void TutorialService::MarkTutorialCheckpoint(const TutorialCheckpointHook& hook) {
    TutorialStore& store = TutorialStore::Instance();
    store.LoadStoredProgressOnce();
    const int id = hook.intParameter1;
    std::optional<TutorialStore::Checkpoints>& storedCheckpoints = store.storedTutorialCheckpoints;
    const bool mustStore = hook.intParameter2 == TutorialHook::TUTORIAL_STORE_CHECKPOINT;
    const bool isStorageLoaded = storedCheckpoints.has_value();
    // `tutorialCheckpoints` lists the checkpoints in `sessionTutorialCheckpoints`, and those in the storage. An id can
    // be in it twice.
    if (!mustStore || !isStorageLoaded) {
        const bool isNewInSession = store.sessionTutorialCheckpoints.Add(id);
        if (isNewInSession)
            store.tutorialCheckpoints.Add(id);
        return;
    }
    const bool isNewInStorage = !storedCheckpoints->Contains(id);
    // Even if the checkpoint isn't new, the time when it expires is set again.
    storedCheckpoints->Set(id, ExpiryOf(hook));
    store.persistentKeyValueStorage->SetDict(TutorialStore::KEY_STORED_TUTORIAL_CHECKPOINTS_DICT, *storedCheckpoints);
    if (!isNewInStorage)
        return;
    const bool wasInSession = store.sessionTutorialCheckpoints.Remove(id);
    if (!wasInSession)
        store.tutorialCheckpoints.Add(id);
}

void TutorialService::MarkTutorialConversationDisplayed(const TutorialConversation& conversation) {
    TutorialStore& store = TutorialStore::Instance();
    store.LoadStoredProgressOnce();
    // The first list is cleared when a new session begins, so that some conversations can come again.
    AddShownConversation(store.sessionTutorialConversations, conversation);
    // This is still null if the first game state hasn't arrived, or if the tables contain no tutorials.
    if (auto& storedConversations = store.storedTutorialConversations) {
        AddShownConversation(*storedConversations, conversation);
        store.persistentKeyValueStorage->SetDict(TutorialStore::KEY_COMPLETED_TUTORIAL_CONVERSATION_DICTIONARY,
                                                 *storedConversations);
    }
}

} // namespace Pellory
