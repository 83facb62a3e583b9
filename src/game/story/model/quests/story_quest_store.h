#pragma once

#include "app/stores/base_store.h"
#include "game/story/records/story_quest_state.h"
#include "observation/observable_dictionary.h"

namespace Nuvo {
class BaseUserKeyValueStorage;
}

namespace Pellory {

struct GameState;

/// The player's running and past quests, and which quests the player has seen on this device.
class StoryQuestStore : public BaseStore<StoryQuestStore> {
public:
    static constexpr const char* KEY_IS_STORY_QUEST_PREVIEW_OPEN = "is_story_quest_preview_open";
    static constexpr const char* KEY_VIEWED_STORY_QUEST_IDS = "story_quest_ids_viewed";
    static constexpr const char* KEY_VIEWED_STORY_QUEST_INSTANCE_IDS = "story_quest_instance_ids_viewed";
    static constexpr const char* KEY_VIEWED_STORY_QUEST_STAGE_INSTANCE_IDS = "story_quest_stage_instance_ids_viewed";

    StoryQuestStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Marks a quest as seen. A quest that repeats can count as new again when its next cycle begins.
    void ViewStoryQuest(int questId);
    void MarkStoryQuestInstanceAsViewed(int64_t instanceId);
    /// Marks a stage instance as seen. Does nothing unless the stage is ready for completion.
    void MarkStoryQuestStageInstanceAsViewed(int64_t stageInstanceId);

    /// The keys are the ids of quest instances. In the next two dictionaries, they are the ids of stage instances.
    ObservableDictionary<int64_t, Ref<StoryQuestInstance>> storyQuestInstances;
    ObservableDictionary<int64_t, Ref<StoryQuestStageInstance>> storyQuestStageInstances;
    ObservableDictionary<int64_t, TaskProgressions> storyQuestStageInstanceProgressions;
    /// How often the player has started, completed and failed each quest. The next two dictionaries contain this for
    /// each stage, and how often the player has made each choice. The keys are the ids of the quests, stages or
    /// choices.
    ObservableDictionary<int64_t, Ref<StoryQuestResult>> storyQuestResults;
    ObservableDictionary<int, Ref<StoryQuestStageResult>> storyQuestStageResults;
    ObservableDictionary<int, Ref<StoryQuestStageChoiceResult>> storyQuestStageChoiceResults;

    /// Maps the ids of quests to the start date of a cycle: the one in which `ViewStoryQuest` last marked the quest as
    /// seen. A quest with a cooldown can be played again in its next cycle. Null if the cycle has no start date.
    ObservableDictionary<int, std::optional<int64_t>> viewedStoryQuestIds;
    ObservableDictionary<int64_t, bool> viewedStoryQuestInstanceIds;
    ObservableDictionary<int64_t, bool> viewedStoryQuestStageInstanceIds;

    /// The HUD switches to the quest with this id, if the quest is in its list. Some views set it when the player looks
    /// at a started quest. This field isn't part of the store's transaction, so its observers are notified immediately.
    ObservableObject<std::optional<int>> lastViewedStoryQuestId;
    /// The date since which polls ask for changed quests. It is never set at present, so polls ask for all quests.
    std::optional<int64_t> lastInstanceUpdatedDate;
    /// The storage for the marks of seen quests. Null until the first game state has arrived.
    Handle<BaseUserKeyValueStorage> persistentKeyValueStorage;

private:
    void OnStoryQuestInstancesUpdate(const Dictionary<int64_t, Ref<StoryQuestInstance>>& update);
    void OnStoryQuestStageInstancesUpdate(const Dictionary<int64_t, Ref<StoryQuestStageInstance>>& update);
    void
    OnStoryQuestStageInstanceProgressionsUpdate(const Dictionary<int64_t, std::optional<TaskProgressions>>& update);
    void OnStoryQuestResultsUpdate(const Dictionary<int, Ref<StoryQuestResult>>& update);
    void OnStoryQuestStageResultsUpdate(const Dictionary<int, Ref<StoryQuestStageResult>>& update);
    void OnStoryQuestStageChoiceResultsUpdate(const Dictionary<int, Ref<StoryQuestStageChoiceResult>>& update);

    /// Loads from the device which quests the player has already seen.
    void PostLogin();
    template <class K, class V>
    void LoadViewedMarks(const char* key, ObservableDictionary<K, V>& viewedMarks);
    /// Saves on the device which quests or stages the player has seen. Before that, removes the ids that are no longer
    /// in `existingRows`.
    template <class K, class V, class Rows>
    void SaveViewedMarks(const char* key, ObservableDictionary<K, V>& viewedMarks, const Rows& existingRows);
};

} // namespace Pellory
