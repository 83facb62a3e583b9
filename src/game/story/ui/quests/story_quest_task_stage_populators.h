#pragma once

#include "game/story/ui/quests/abstract_story_quest_stage_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// The base of the screens of task stages.
class BaseStoryQuestTaskStagePopulator : public AbstractStoryQuestStagePopulator {
protected:
    void RuntimeSetup(const ValueList& args) override;
    void PopulateUnstartedQuest() override;
    void PopulateStartedQuest() override;
    void PopulateCurrentStage() override {}

    /// The card at the stage as it stands. False, with an error, when that is no task stage.
    bool PopulateCard();
    bool IsStageDone() const;
};

/// A stage's tasks in their groups, with its deadline and its rewards.
class StoryQuestTaskStagePopulator final : public BaseStoryQuestTaskStagePopulator {
public:
    static void Describe(Fields<StoryQuestTaskStagePopulator>& fields);

private:
    void RuntimeInitialize() override;
    void PopulateCurrentStage() override;

    void AddTimer();
    void AddRewards();
    void AddTasks();

    ViewLayerPair taskDetailViewLayerPair;
    ViewLayerPair questLogViewLayerPair;
    ViewLayerPair questRewardViewLayerPair;
    ValueList gridDataList;
};

/// A stage that is a matter of buying something.
class StoreQuestTaskStagePopulator final : public BaseStoryQuestTaskStagePopulator {
public:
    static void Describe(Fields<StoreQuestTaskStagePopulator>& fields);

private:
    void RuntimeInitialize() override;
    void PopulateCurrentStage() override;
    void OnTaskAction();

    ViewLayerPair storeViewLayerPair;
};

} // namespace Pellory
