#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/story/records/story_quest.h"
#include "game/story/records/story_quest_stage.h"
#include "game/story/records/story_quest_state.h"

namespace Pellory {

/// What a quest gives, stage by stage: first what was collected, then what lies ahead until the path forks. It shows
/// how things were when it opened. Its arguments are the quest and its run, if it has one.
class StoryQuestRewardPopulator final : public ViewWidgetPopulator {
    void RuntimeSetup(const ValueList& args) override;
    void RuntimeInitialize() override { widgetData["detail_list"] = dataList; }
    void StartRuntimePopulating() override;

    void SetupData();
    void PopulateData();
    std::vector<Ref<StoryQuestStage>> GetLinearStages();

    Ref<StoryQuest> quest;
    Ref<StoryQuestInstance> questInstance;
    HashSet<int> collectedStageIds;
    /// In the order in which they are shown.
    std::vector<Ref<StoryQuestStage>> rewardStages;
    bool endsInBranch = false;
    ValueList dataList;
};

/// One task's picture, title and description. Its argument is the `StoryQuestStageTask`.
class StoryQuestTaskDetailPopulator final : public ViewWidgetPopulator {
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

    Ref<StoryQuestStageTask> task;
};

} // namespace Pellory
