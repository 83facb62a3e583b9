#include "game/story/model/tutorial/tutorial_store.h"

#include "app/base_application.h"
#include "app/storage/base_user_key_value_storage.h"
#include "game/core/records/game_state.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/tutorial/tutorial_service.h"
#include "game/story/records/stored_dictionary.h"
#include "game/story/records/tutorial_hook.h"

namespace Pellory {
namespace {

bool TablesContainTutorials() {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables && !tables->tutorials.IsEmpty();
}

} // namespace

TutorialStore::TutorialStore() {
    storeTrx.AddAll(userTutorials, currentTutorialStage, tutorialCheckpoints, completedTutorials);
    AddResponseHook("tutorial", {this, &TutorialStore::ProcessUpdatedTutorials});
    BaseApplication::Instance().OnApplicationResumed.Add({this, &TutorialStore::OnResume});
}

Ref<TutorialStage> TutorialStore::FindStage(int track, int stage) {
    return TechTreeStore::Tables().tutorials[track].Get(stage);
}

void TutorialStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    persistentKeyValueStorage = BaseUserKeyValueStorage::TryInstance();
    ProcessUpdatedTutorials(gameState.tutorial);
}

void TutorialStore::LoadStoredProgressOnce() {
    if (!persistentKeyValueStorage || !TablesContainTutorials())
        return;
    if (!storedTutorialConversations)
        LoadTutorialConversations();
    if (!storedTutorialCheckpoints)
        LoadStoredTutorialCheckpoints();
}

void TutorialStore::ProcessUpdatedTutorials(const std::optional<Update>& update) {
    if (!update || !TablesContainTutorials())
        return;
    for (const auto& [track, records] : *update) {
        if (!records)
            userTutorials.Remove(track);
        else if (TechTreeStore::Tables().tutorials.Contains(track))
            MergeTrack(track, *records);
    }
    ReportNextMissingStage();
    // Loading needs to know which stages the player has reached, so it happens after the update.
    LoadStoredProgressOnce();
}

void TutorialStore::MergeTrack(int track, const TrackUpdate& update) {
    Ref<TrackRecords> records = userTutorials.Get(track);
    if (!records) {
        records = New<TrackRecords>();
        // Like all observables of this store, the records belong to its transaction.
        storeTrx.Add(*records);
        userTutorials.Put(track, records);
    }
    for (const auto& [stage, record] : update) {
        if (!record) {
            records->Remove(stage);
            continue;
        }
        records->Put(stage, record);
        if (record->completionDate)
            OnStageCompleted(track, stage);
    }
}

void TutorialStore::OnStageCompleted(int track, int stage) {
    const int highestCompletedStage = std::max(currentTutorialStage.Get(track), stage);
    // In spite of its name, this dictionary contains the highest stage that the player has completed.
    currentTutorialStage.Put(track, highestCompletedStage);
    const Ref<TutorialStage> nextStage =
        highestCompletedStage < INT32_MAX ? FindStage(track, highestCompletedStage + 1) : nullptr;
    if (!IsActiveRow(nextStage) || !TutorialStageExtension::IsCompatible(*nextStage))
        completedTutorials.Add(track);
}

void TutorialStore::ReportNextMissingStage() const {
    for (const auto& [track, records] : userTutorials) {
        // This number comes from the server's records, which should also contain every earlier stage.
        const int highestCompletedStage = currentTutorialStage.Get(track);
        const bool hasAllRecords = records->Count() == highestCompletedStage;
        if (hasAllRecords)
            continue;
        for (int stage = 1; stage < highestCompletedStage; ++stage) {
            if (!records->Contains(stage)) {
                // When the server sends the new record, this function runs again and looks for the next missing stage.
                TutorialService::ReportTutorialStage(track, stage);
                return;
            }
        }
    }
}

bool TutorialStore::HasReachedTrack(int track) const {
    const Ref<TutorialStage> firstStage = FindStage(track, 1);
    return currentTutorialStage.Contains(track) || (firstStage && TutorialStageExtension::CanStart(*firstStage));
}

HashSet<int> TutorialStore::ReachableCheckpointIds() const {
    HashSet<int> ids;
    for (const auto& [track, stages] : TechTreeStore::Tables().tutorials) {
        for (const auto& [number, stage] : stages) {
            if (!stage || !IsReached(track, number))
                continue;
            for (const Ref<TutorialHook>& hook : stage->hooks) {
                // The first parameter is the id of the checkpoint. The second says whether the device remembers it.
                const Ref<TutorialCheckpointHook> checkpoint = hook.As<TutorialCheckpointHook>();
                if (checkpoint && checkpoint->intParameter2 == TutorialHook::TUTORIAL_STORE_CHECKPOINT)
                    ids.Add(checkpoint->intParameter1);
            }
        }
    }
    return ids;
}

void TutorialStore::LoadTutorialConversations() {
    constexpr const char* key = KEY_COMPLETED_TUTORIAL_CONVERSATION_DICTIONARY;
    ShownConversations shown = ReadStoredDictionary<ShownConversations::Mapped>(*persistentKeyValueStorage, key)
                                   .value_or(ShownConversations());
    // Forget conversations that count as unreached, for example because the tutorial has changed. Finished tracks count
    // as reached.
    int removedCount = shown.RemoveWhere([&](int track, const auto&) { return !HasReachedTrack(track); });
    for (auto& [track, stages] : shown)
        removedCount += stages.RemoveWhere([&](int stage, const auto&) { return !IsReached(track, stage); });
    if (removedCount > 0)
        persistentKeyValueStorage->SetDict(key, shown);
    storedTutorialConversations = std::move(shown);
    // Conversations with `resetOnLogin` can be shown again in each session. The first session begins now, and
    // `OnResume` begins the next.
    sessionStart = TimeSyncStore::CurrentClientTime();
}

void TutorialStore::LoadStoredTutorialCheckpoints() {
    constexpr const char* key = KEY_STORED_TUTORIAL_CHECKPOINTS_DICT;
    Checkpoints checkpoints =
        ReadStoredDictionary<Checkpoints::Mapped>(*persistentKeyValueStorage, key).value_or(Checkpoints());
    const HashSet<int> reachableIds = ReachableCheckpointIds();
    const double now = TimeSyncStore::Instance().CurrentServerTimestamp();
    const auto isStale = [&](int id, std::optional<int64_t> expiry) {
        return !reachableIds.Contains(id) || (expiry && *expiry <= now);
    };
    if (checkpoints.RemoveWhere(isStale) > 0)
        persistentKeyValueStorage->SetDict(key, checkpoints);
    storedTutorialCheckpoints = checkpoints;

    // This runs before the tutorial sets its first checkpoint, so nothing of this session gets lost.
    const TransactionScope transaction(tutorialCheckpoints);
    tutorialCheckpoints.Clear();
    tutorialCheckpoints.AddRange(checkpoints.Keys());
}

void TutorialStore::OnResume() {
    const DateTime now = TimeSyncStore::CurrentClientTime();
    const double sessionSeconds = (now - sessionStart).TotalSeconds();
    // The first session begins when the stored conversations are loaded.
    const bool hasSession = storedTutorialConversations.has_value();
    // In a new session, the conversations with `resetOnLogin` can be shown again.
    if (hasSession && sessionSeconds > ConfigStore::Config().tutorialSessionDuration) {
        sessionTutorialConversations.Clear();
        sessionStart = now;
    }
}

} // namespace Pellory
