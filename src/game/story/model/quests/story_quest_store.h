#pragma once

#include "app/stores/base_store.h"
#include "game/story/records/story_quest_state.h"
#include "observation/observable_dictionary.h"

namespace Nuvo {
class BaseUserKeyValueStorage;
}

namespace Pellory {

struct GameState;

/// The player's runs of quests and stages, their history, and what of it the player has seen on this device.
class StoryQuestStore : public BaseStore<StoryQuestStore> {
public:
    static constexpr const char* KEY_IS_STORY_QUEST_PREVIEW_OPEN = "is_story_quest_preview_open";
    static constexpr const char* KEY_VIEWED_STORY_QUEST_IDS = "story_quest_ids_viewed";
    static constexpr const char* KEY_VIEWED_STORY_QUEST_INSTANCE_IDS = "story_quest_instance_ids_viewed";
    static constexpr const char* KEY_VIEWED_STORY_QUEST_STAGE_INSTANCE_IDS = "story_quest_stage_instance_ids_viewed";

    StoryQuestStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// The mark lasts for the quest's current cycle.
    void ViewStoryQuest(int questId);
    void MarkStoryQuestInstanceAsViewed(int64_t instanceId);
    /// Does nothing until the stage is ready to be completed.
    void MarkStoryQuestStageInstanceAsViewed(int64_t stageInstanceId);

    /// These three are by instance id.
    ObservableDictionary<int64_t, Ref<StoryQuestInstance>> storyQuestInstances;
    ObservableDictionary<int64_t, Ref<StoryQuestStageInstance>> storyQuestStageInstances;
    ObservableDictionary<int64_t, TaskProgressions> storyQuestStageInstanceProgressions;
    /// These three are by the id of the quest, stage or choice.
    ObservableDictionary<int64_t, Ref<StoryQuestResult>> storyQuestResults;
    ObservableDictionary<int, Ref<StoryQuestStageResult>> storyQuestStageResults;
    ObservableDictionary<int, Ref<StoryQuestStageChoiceResult>> storyQuestStageChoiceResults;

    /// The start of the cycle in which each quest was last looked at.
    ObservableDictionary<int, std::optional<int64_t>> viewedStoryQuestIds;
    ObservableDictionary<int64_t, bool> viewedStoryQuestInstanceIds;
    ObservableDictionary<int64_t, bool> viewedStoryQuestStageInstanceIds;

    /// Set by the quest screens and followed by the HUD. Its observers hear at once.
    ObservableObject<std::optional<int>> lastViewedStoryQuestId;
    /// With one, the poll asks only for what has changed since.
    std::optional<int64_t> lastInstanceUpdatedDate;
    /// Null until the first game state.
    Handle<BaseUserKeyValueStorage> persistentKeyValueStorage;

private:
    void OnStoryQuestInstancesUpdate(const Dictionary<int64_t, Ref<StoryQuestInstance>>& update);
    void OnStoryQuestStageInstancesUpdate(const Dictionary<int64_t, Ref<StoryQuestStageInstance>>& update);
    void
    OnStoryQuestStageInstanceProgressionsUpdate(const Dictionary<int64_t, std::optional<TaskProgressions>>& update);
    void OnStoryQuestResultsUpdate(const Dictionary<int, Ref<StoryQuestResult>>& update);
    void OnStoryQuestStageResultsUpdate(const Dictionary<int, Ref<StoryQuestStageResult>>& update);
    void OnStoryQuestStageChoiceResultsUpdate(const Dictionary<int, Ref<StoryQuestStageChoiceResult>>& update);

    /// Loads the marks of a user who has just logged in.
    void PostLogin();
    template <class K, class V>
    void LoadMarks(const char* key, ObservableDictionary<K, V>& marks);
    /// First drops the marks of whatever is no longer in `existing`.
    template <class K, class V, class Rows>
    void SaveMarks(const char* key, ObservableDictionary<K, V>& marks, const Rows& existing);
};

} // namespace Pellory
