#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/story/records/story_quest.h"
#include "game/story/records/story_quest_stage.h"
#include "game/story/records/story_quest_state.h"

namespace Pellory {

class StoryQuestDisplaySetting;

/// The base of the views that show the current stage of a quest. After the player has completed a stage, the view shows
/// the next one, or closes if it can't.
class AbstractStoryQuestStagePopulator : public ViewWidgetPopulator {
public:
    /// Creates the arguments of the view. `questInstance` is null if the quest hasn't been started.
    static ListRef BuildArgs(const Ref<StoryQuest>& quest, const Ref<StoryQuestInstance>& questInstance) {
        return {quest, questInstance};
    }

    static void Describe(Fields<AbstractStoryQuestStagePopulator>& fields);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { stageObservations.Clear(); }

    virtual void PopulateUnstartedQuest() = 0;
    virtual void PopulateStartedQuest() = 0;
    /// Fills the view with the current stage. Runs again when the state of the stage or its tasks may have changed.
    virtual void PopulateCurrentStage() = 0;

    Ref<StoryQuestDisplaySetting> displaySetting;
    Ref<StoryQuest> quest;
    Ref<StoryQuestInstance> questInstance;
    Ref<StoryQuestStage> stage;
    Ref<StoryQuestStageInstance> stageInstance;
    HashSet<std::string> supportedStageTypes;

private:
    void OnStartQuest();
    void OnQuestStarted(const Ref<StoryQuestGameStatePacket>& answer);
    void OnCompleteStage(const ListRef& args);

    void SwitchToCurrentStage();
    void FollowQuestInstance();
    void OnQuestInstanceUpdate(const Ref<StoryQuestInstance>& previous, const Ref<StoryQuestInstance>& current);
    void ReplaceStageObservers();
    void OnStageInstanceUpdate();
    void MarkAsViewed() const;
    bool CanShow(const Ref<StoryQuestStage>& candidate) const;

    ObservationSet stageObservations;
};

} // namespace Pellory
