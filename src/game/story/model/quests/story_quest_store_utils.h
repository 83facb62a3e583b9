#pragma once

#include "game/core/util/selection.h"
#include "game/story/records/story_quest.h"
#include "game/story/records/story_quest_stage.h"
#include "game/story/records/story_quest_state.h"
#include "observation/observable.h"

namespace Pellory {

/// Finds the quests, stages and quest instances that a screen shows.
class StoryQuestStoreUtils {
public:
    /// A set of `UIView` names, by which quests are filtered. An empty set accepts all quests.
    using UIViews = HashSet<std::string>;
    static inline const UIViews anyView{};
    using InstancesByQuestId = Dictionary<int, Ref<StoryQuestInstance>>;

    static Selection<int, StoryQuest> GetStoryQuests(UIViews questUIViews = {}, UIViews firstStageUIViews = {});
    /// Returns the quests that have this `uiView` and this `uiViewId`. If `excludeViewId` is true, returns those that
    /// have this `uiView` but not this `uiViewId`.
    static Selection<int, StoryQuest> GetStoryQuests(std::string questUIView, int viewId, bool excludeViewId);
    static Selection<int, StoryQuestStage> GetStoryQuestStages(UIViews uiViews = {});
    /// Returns the quest instances for which `GetCurrentStageUIView` returns one of these `uiViews`. If `uiViews` is
    /// empty, returns all instances.
    static Selection<int64_t, StoryQuestInstance> GetStoryQuestInstances(UIViews uiViews = {});
    /// Returns the instances of the quests that have this `uiView` and this `uiViewId`. If `excludeViewId` is true,
    /// returns those of the quests that have this `uiView` but not this `uiViewId`.
    static Selection<int64_t, StoryQuestInstance> GetStoryQuestInstances(std::string uiView, int uiViewId,
                                                                         bool excludeViewId);
    static Selection<int64_t, StoryQuestStageInstance> GetStoryQuestStageInstances(std::string uiView = {});

    /// Returns the player's own quests that they can see and that are available now. The quest's `uiView` must be in
    /// `questUIViews`, and that of its first stage in `firstStageUIViews`. An empty set accepts all views. Leaves out
    /// quests that start without a tap, and those in `excludedQuestIds`. If `tabId` is set, returns only the quests of
    /// this tab.
    static std::vector<Ref<StoryQuest>> GetAvailableStoryQuests(const HashSet<int>& excludedQuestIds,
                                                                const UIViews& questUIViews,
                                                                const UIViews& firstStageUIViews,
                                                                std::optional<int> tabId = {});
    /// Calls `callback` when the prerequisites of the quests with these `uiView`s may have become met or unmet. Stop
    /// this with `PrerequisiteService::RemoveObservation`.
    static void ObserveAvailableStoryQuests(const UIViews& questUIViews, const UIViews& firstStageUIViews,
                                            const ObserverCallback<>& callback);

    /// Maps the id of each running quest to its instance. The result is cached until the store's quest instances
    /// change.
    static const InstancesByQuestId& InProgressStoryQuestInstancesByQuestId();
};

} // namespace Pellory
