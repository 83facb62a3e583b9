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

struct Report {
    decltype(&TutorialAPI::ReportTutorialStage) call;
    HashSet<StageKey>* inFlight;
    StageKey stage;
    RemoteSuccessCallback<> success;
    RemoteFailureCallback<> failure;
    ExponentialBackoff backoff{0, 2, 60};
};

void Send(const Report& report);

Routine SendAgain(Report report) {
    co_await RealSeconds(report.backoff.MoveNext());
    Send(report);
}

void Send(const Report& report) {
    const auto onAccepted = [report](const Value& data) {
        report.inFlight->Remove(report.stage);
        report.success(data);
    };
    const auto onFailed = [report](const Value& data, const std::string& message) {
        RunningRoutine::Start(&TutorialStore::Instance(), SendAgain(report));
        report.failure(data, message);
    };
    report.call(report.stage.first, report.stage.second, onAccepted, onFailed, true);
}

void Begin(const Report& report) {
    if (report.inFlight->Add(report.stage))
        Send(report);
}

std::optional<int64_t> ExpiryOf(const TutorialCheckpointHook& hook) {
    if (!hook.expireAfterMinutes)
        return std::nullopt;
    return SaturatingCast<int64_t>(TimeSyncStore::Instance().CurrentServerTimestamp() +
                                   *hook.expireAfterMinutes * 60.0);
}

void AddShown(TutorialStore::ShownConversations& shown, const TutorialConversation& conversation) {
    std::vector<int>& subSteps = shown[conversation.tutorialTrack][conversation.tutorialStage];
    if (std::ranges::find(subSteps, conversation.tutorialSubStep) == subSteps.end())
        subSteps.push_back(conversation.tutorialSubStep);
}

} // namespace

void TutorialService::ReportTutorialStageStart(int track, int stage, RemoteSuccessCallback<> success,
                                               RemoteFailureCallback<> failure) {
    Begin({&TutorialAPI::ReportTutorialStageStart, &startingTutorialStages, {track, stage}, success, failure});
}

void TutorialService::ReportTutorialStage(int track, int stage, RemoteSuccessCallback<> success,
                                          RemoteFailureCallback<> failure) {
    Begin({&TutorialAPI::ReportTutorialStage, &completingTutorialStages, {track, stage}, success, failure});
}

void TutorialService::MarkTutorialCheckpoint(const TutorialCheckpointHook& hook) {
    TutorialStore& store = TutorialStore::Instance();
    store.LoadStoredTables();
    const int id = hook.intParameter1;
    std::optional<TutorialStore::Checkpoints>& stored = store.storedTutorialCheckpoints;
    if (hook.intParameter2 != TutorialHook::TUTORIAL_STORE_CHECKPOINT || !stored) {
        if (store.sessionTutorialCheckpoints.Add(id))
            store.tutorialCheckpoints.Add(id);
        return;
    }
    const bool isNew = !stored->Contains(id);
    stored->Set(id, ExpiryOf(hook));
    store.persistentKeyValueStorage->SetDict(TutorialStore::KEY_STORED_TUTORIAL_CHECKPOINTS_DICT, *stored);
    if (isNew && !store.sessionTutorialCheckpoints.Remove(id))
        store.tutorialCheckpoints.Add(id);
}

void TutorialService::MarkTutorialConversationDisplayed(const TutorialConversation& conversation) {
    TutorialStore& store = TutorialStore::Instance();
    store.LoadStoredTables();
    AddShown(store.sessionTutorialConversations, conversation);
    if (auto& stored = store.storedTutorialConversations) {
        AddShown(*stored, conversation);
        store.persistentKeyValueStorage->SetDict(TutorialStore::KEY_COMPLETED_TUTORIAL_CONVERSATION_DICTIONARY,
                                                 *stored);
    }
}

} // namespace Pellory
