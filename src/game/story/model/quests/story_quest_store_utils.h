#pragma once

#include "game/core/util/selection.h"
#include "game/story/records/story_quest.h"
#include "game/story/records/story_quest_stage.h"
#include "game/story/records/story_quest_state.h"
#include "observation/observable.h"

namespace Pellory {

/// Finds the quests, stages and runs that belong to a screen.
class StoryQuestStoreUtils {
public:
    /// Names of `UIView`. An empty set lets everything through.
    using UIViews = HashSet<std::string>;
    using InstancesByQuestId = Dictionary<int, Ref<StoryQuestInstance>>;

    static Selection<int, StoryQuest> GetStoryQuests(UIViews questUIViews = {}, UIViews firstStageUIViews = {});
    /// The quests of a view that have the id, or with `excludeViewId` those that have not.
    static Selection<int, StoryQuest> GetStoryQuests(std::string questUIView, int viewId, bool excludeViewId);
    static Selection<int, StoryQuestStage> GetStoryQuestStages(UIViews uiViews = {});
    /// By the view of the current stage.
    static Selection<int64_t, StoryQuestInstance> GetStoryQuestInstances(UIViews uiViews = {});
    /// By the view and id of the quest.
    static Selection<int64_t, StoryQuestInstance> GetStoryQuestInstances(std::string uiView, int uiViewId,
                                                                         bool excludeViewId);
    static Selection<int64_t, StoryQuestStageInstance> GetStoryQuestStageInstances(std::string uiView = {});

    /// What the player could be offered now, apart from `activeQuestIds`.
    static std::vector<Ref<StoryQuest>> GetAvailableStoryQuests(const HashSet<int>& activeQuestIds,
                                                                const UIViews& questUIViews,
                                                                const UIViews& firstStageUIViews,
                                                                std::optional<int> tabId = {});
    /// Observes those quests' prerequisites, until `PrerequisiteService::RemoveObservation`.
    static void ObserveAvailableStoryQuests(const UIViews& questUIViews, const UIViews& firstStageUIViews,
                                            const ObserverCallback<>& callback);

    /// Refilled on the first read after a committed change.
    static const InstancesByQuestId& InProgressStoryQuestInstancesByQuestId();
};

} // namespace Pellory
