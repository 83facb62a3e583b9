#include "game/story/model/quests/story_quest_store.h"

#include "app/storage/base_user_key_value_storage.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/records/game_state.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/events/model/crisis/crisis_quest_expiry_notification_producer.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_timers.h"
#include "game/story/records/stored_dictionary.h"
#include "game/story/ui/quests/story_quest_prerequisites.h"
#include "game/story/ui/quests/story_quest_toast_producer.h"

namespace Pellory {
namespace {

/// Puts the updated rows into `rows`. Null removes a row, and a row with an older version than the stored one is
/// ignored. Returns whether anything was written or removed.
template <class Rows, class Update>
bool MergeRows(Rows& rows, const Update& update) {
    bool hasChanged = false;
    for (const auto& [id, row] : update) {
        if (!row) {
            hasChanged |= rows.Remove(id);
        } else if (const auto stored = rows.Get(id); !stored || stored->rowVersion <= row->rowVersion) {
            rows.Set(id, row);
            hasChanged = true;
        }
    }
    return hasChanged;
}

} // namespace

StoryQuestStore::StoryQuestStore() {
    storeTrx.AddAll(storyQuestInstances, storyQuestStageInstances, storyQuestStageInstanceProgressions,
                    storyQuestResults, storyQuestStageResults, storyQuestStageChoiceResults, viewedStoryQuestIds,
                    viewedStoryQuestInstanceIds, viewedStoryQuestStageInstanceIds);
    AddResponseHook("story_quests.instances", {this, &StoryQuestStore::OnStoryQuestInstancesUpdate});
    AddResponseHook("story_quests.stage_instances", {this, &StoryQuestStore::OnStoryQuestStageInstancesUpdate});
    AddResponseHook("story_quests.stage_instance_progressions",
                    {this, &StoryQuestStore::OnStoryQuestStageInstanceProgressionsUpdate});
    AddResponseHook("story_quests.results", {this, &StoryQuestStore::OnStoryQuestResultsUpdate});
    AddResponseHook("story_quests.stage_results", {this, &StoryQuestStore::OnStoryQuestStageResultsUpdate});
    AddResponseHook("story_quests.stage_choice_results",
                    {this, &StoryQuestStore::OnStoryQuestStageChoiceResultsUpdate});

    SetUpStoryQuestPrerequisites(*this);
    TimerTrackingController::RegisterTimerTrackerManager(New<StoryQuestTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<StoryQuestInstanceTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<StoryQuestStageInstanceTimerTrackerManager>());
    TimerTrackingController::RegisterTimerTrackerManager(New<StoryQuestCooldownTimerTrackerManager>());
    PelloryToastManager::TryRegisterProducer(New<StoryQuestToastProducer>());
    AddStoreObserver<CrisisQuestExpiryNotificationProducer>(*this);
}

void StoryQuestStore::OnGameStateUpdate(const GameState& gameState) {
    const TransactionScope transaction(storeTrx);
    // Loads which quests the player has already seen on this device, unless this has already been done.
    PostLogin();
    if (const Ref<StoryQuestGameState>& quests = gameState.storyQuests) {
        OnStoryQuestInstancesUpdate(quests->instances);
        OnStoryQuestStageInstancesUpdate(quests->stageInstances);
        OnStoryQuestStageInstanceProgressionsUpdate(quests->stageInstanceProgressions);
        OnStoryQuestResultsUpdate(quests->results);
        OnStoryQuestStageResultsUpdate(quests->stageResults);
        OnStoryQuestStageChoiceResultsUpdate(quests->stageChoiceResults);
    }
}

void StoryQuestStore::ViewStoryQuest(int questId) {
    // Marks the quest as viewed in its current cycle, and opens nothing.
    const auto& quests = TechTreeStore::Tables().storyQuests;
    const Ref<StoryQuest> quest = quests[questId];
    if (!quest)
        return;
    const std::optional<int64_t> cycleStart = StoryQuestExtension::GetDisplayStartDate(*quest);
    if (viewedStoryQuestIds.Contains(questId, cycleStart))
        return;
    // Notify the observers in any case. If `cycleStart` is null, a new key would otherwise count as unchanged, because
    // a missing key also counts as null.
    viewedStoryQuestIds.Put(questId, cycleStart, /*forceDiff=*/true);
    SaveViewedMarks(KEY_VIEWED_STORY_QUEST_IDS, viewedStoryQuestIds, /*existingRows=*/quests);
}

void StoryQuestStore::MarkStoryQuestInstanceAsViewed(int64_t instanceId) {
    if (viewedStoryQuestInstanceIds.Contains(instanceId))
        return;
    viewedStoryQuestInstanceIds.Put(instanceId, true);
    SaveViewedMarks(KEY_VIEWED_STORY_QUEST_INSTANCE_IDS, viewedStoryQuestInstanceIds,
                    /*existingRows=*/storyQuestInstances);
}

void StoryQuestStore::MarkStoryQuestStageInstanceAsViewed(int64_t stageInstanceId) {
    const Ref<StoryQuestStageInstance> stageInstance = storyQuestStageInstances.Get(stageInstanceId);
    // The player should notice when the stage can be completed. So it doesn't count as seen before that.
    if (viewedStoryQuestStageInstanceIds.Contains(stageInstanceId) || !stageInstance ||
        !StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance))
        return;
    viewedStoryQuestStageInstanceIds.Put(stageInstanceId, true);
    SaveViewedMarks(KEY_VIEWED_STORY_QUEST_STAGE_INSTANCE_IDS, viewedStoryQuestStageInstanceIds,
                    /*existingRows=*/storyQuestStageInstances);
}

void StoryQuestStore::OnStoryQuestInstancesUpdate(const Dictionary<int64_t, Ref<StoryQuestInstance>>& update) {
    MergeRows(storyQuestInstances, update);
}

void StoryQuestStore::OnStoryQuestStageInstancesUpdate(
    const Dictionary<int64_t, Ref<StoryQuestStageInstance>>& update) {
    MergeRows(storyQuestStageInstances, update);
    for (const auto& [id, stageInstance] : update) {
        if (!stageInstance)
            storyQuestStageInstanceProgressions.Remove(id);
    }
}

void StoryQuestStore::OnStoryQuestStageInstanceProgressionsUpdate(
    const Dictionary<int64_t, std::optional<TaskProgressions>>& update) {
    for (const auto& [id, taskUpdate] : update) {
        if (!taskUpdate) {
            storyQuestStageInstanceProgressions.Remove(id);
            continue;
        }
        TaskProgressions merged = storyQuestStageInstanceProgressions.Get(id);
        const bool hasChanged = MergeRows(merged, *taskUpdate);
        const bool isNew = !storyQuestStageInstanceProgressions.Contains(id);
        if (hasChanged || isNew)
            // Notifies the observers even if no task has any progress. The empty row would otherwise count as
            // unchanged, because a missing row also counts as empty.
            storyQuestStageInstanceProgressions.Put(id, std::move(merged), /*forceDiff=*/true);
    }
}

void StoryQuestStore::OnStoryQuestResultsUpdate(const Dictionary<int, Ref<StoryQuestResult>>& update) {
    MergeRows(storyQuestResults, update);
}

void StoryQuestStore::OnStoryQuestStageResultsUpdate(const Dictionary<int, Ref<StoryQuestStageResult>>& update) {
    MergeRows(storyQuestStageResults, update);
}

void StoryQuestStore::OnStoryQuestStageChoiceResultsUpdate(
    const Dictionary<int, Ref<StoryQuestStageChoiceResult>>& update) {
    MergeRows(storyQuestStageChoiceResults, update);
}

void StoryQuestStore::PostLogin() {
    BaseUserKeyValueStorage* storage = BaseUserKeyValueStorage::TryInstance();
    // This function also runs when the client has reconnected, but the marks are only loaded once.
    const bool isAlreadyLoaded = storage == persistentKeyValueStorage.Get();
    if (!storage || isAlreadyLoaded)
        return;
    persistentKeyValueStorage = storage;
    LoadViewedMarks(KEY_VIEWED_STORY_QUEST_IDS, viewedStoryQuestIds);
    LoadViewedMarks(KEY_VIEWED_STORY_QUEST_INSTANCE_IDS, viewedStoryQuestInstanceIds);
    LoadViewedMarks(KEY_VIEWED_STORY_QUEST_STAGE_INSTANCE_IDS, viewedStoryQuestStageInstanceIds);
}

template <class K, class V>
void StoryQuestStore::LoadViewedMarks(const char* key, ObservableDictionary<K, V>& viewedMarks) {
    if (auto stored = ReadStoredDictionary<V, K>(*persistentKeyValueStorage, key))
        viewedMarks.ReplaceBackingDictionary(std::move(*stored));
}

template <class K, class V, class Rows>
void StoryQuestStore::SaveViewedMarks(const char* key, ObservableDictionary<K, V>& viewedMarks,
                                      const Rows& existingRows) {
    if (!persistentKeyValueStorage)
        return;
    // Forgets the marks of quests and stages that no longer exist.
    for (const K id : viewedMarks.Keys()) {
        if (!existingRows.Contains(id))
            viewedMarks.Remove(id);
    }
    persistentKeyValueStorage->SetDict(key, viewedMarks.BackingDictionary());
}

} // namespace Pellory
