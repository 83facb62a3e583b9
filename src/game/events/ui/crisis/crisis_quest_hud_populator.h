#pragma once

#include "runtime/hash_set.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

struct StoryQuestInstance;

/// Shows the current crisis quest on the HUD. Also opens the view of the quest by itself: when the quest starts, and
/// when the tasks of a stage are done.
class CrisisQuestHudPopulator final : public OnEnableWidgetPopulator {
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

    void OnStoryQuestDataUpdate();
    void PopulateView();
    void PopulateHUDVisibility();
    void ShowQuestIfStageIsReady();

    void OnCrisisQuestStarted(const Ref<StoryQuestInstance>& instance);
    void OnResearchBuildingUpgrade();

    /// Opens the view of the crisis quest `instance`. If a reward is being revealed or `ViewManager` has blocking
    /// views, this waits, and then opens the view of the quest that the HUD shows by that time, unless the player has
    /// already seen that its stage can be completed.
    void ShowQuestDetailsWhenNoViewsAreBlocking(const Ref<StoryQuestInstance>& instance);
    void ShowStoryQuest();

    /// The crisis quest that the HUD shows, or null.
    Ref<StoryQuestInstance> crisisQuestInstance;
    HashSet<int> completedPopupShownForStageIds;
    HashSet<int> startedPopupShownForQuestIds;
    bool isWaitingToShowQuest = false;
    ObservationSet timerObservation;
    ObservationSet blockObservation;
};

} // namespace Pellory
