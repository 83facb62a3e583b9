#pragma once

#include "runtime/value.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct StoryQuest;
struct StoryQuestInstance;
struct StoryQuestStage;

/// Decides in which view or conversation a quest is shown.
class UIStoryQuestService {
public:
    /// Shows the current stage of a quest. A task stage is shown in a view that depends on the quest's `uiView`, and
    /// any other stage as a conversation. Does nothing if the quest hasn't been started or has been completed.
    static void PresentStoryQuest(const Ref<StoryQuest>& quest, const Ref<StoryQuestInstance>& questInstance);
    /// Shows the quest's current stage, `stage`, as a conversation. Does nothing if it is a task stage.
    static void PresentNonTaskStoryQuestStage(const Ref<StoryQuest>& quest,
                                              const Ref<StoryQuestInstance>& questInstance,
                                              const Ref<StoryQuestStage>& stage);
    /// Shows the quest's current stage if "show_detail_view_on_start" in the stage's style is true. If the style
    /// doesn't have this member, the stage is shown unless it is a task stage of the view `UIView::GROWTH`.
    static void PresentQuestExcludingGrowthUiView(const Ref<StoryQuest>& quest,
                                                  const Ref<StoryQuestInstance>& questInstance);
    static void PresentPastStoryQuest(const Ref<StoryQuestInstance>& questInstance);

    static const ViewLayerPair& GetTaskStageViewLayerPair(const StoryQuest& quest);
    /// Returns the parameters of the view that a link to the quest opens. Null if no view shows the quest.
    static std::optional<ListRef> GetViewParamsForStoryQuest(int questId);
};

} // namespace Pellory
