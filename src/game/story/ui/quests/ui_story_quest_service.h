#pragma once

#include "runtime/value.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct StoryQuest;
struct StoryQuestInstance;
struct StoryQuestStage;

/// Decides how a quest is shown to the player.
class UIStoryQuestService {
public:
    /// At its current stage: a task stage in the screen of the quest's family, and any other as a conversation.
    /// Nothing for a quest that has not been started or has been completed.
    static void PresentStoryQuest(const Ref<StoryQuest>& quest, const Ref<StoryQuestInstance>& questInstance);
    /// Only when the stage is one for a conversation.
    static void PresentNonTaskStoryQuestStage(const Ref<StoryQuest>& quest,
                                              const Ref<StoryQuestInstance>& questInstance,
                                              const Ref<StoryQuestStage>& stage);
    /// Leaves out the tasks of growth quests, which the task list says enough about. A stage's style may say otherwise.
    static void PresentQuestExcludingGrowthUiView(const Ref<StoryQuest>& quest,
                                                  const Ref<StoryQuestInstance>& questInstance);
    static void PresentPastStoryQuest(const Ref<StoryQuestInstance>& questInstance);

    static const ViewLayerPair& GetTaskStageViewLayerPair(const StoryQuest& quest);
    /// The view that a link to the quest opens, if the player may see the quest.
    static std::optional<ValueList> GetViewParamsForStoryQuest(int questId);
};

} // namespace Pellory
