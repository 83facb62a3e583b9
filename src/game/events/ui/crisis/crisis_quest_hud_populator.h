#pragma once

#include "runtime/hash_set.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

struct StoryQuestInstance;

/// The crisis on the HUD. It opens the crisis by itself once when it starts, and once when its tasks are done.
class CrisisQuestHudPopulator final : public OnEnableWidgetPopulator {
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

    void OnStoryQuestDataUpdate();
    void PopulateView();
    void PopulateHUDVisibility();
    void ShowWhenReady();

    void OnCrisisQuestStarted(const Ref<StoryQuestInstance>& instance);
    void OnResearchBuildingUpgrade();

    /// Waits until no reward is being revealed and no view is in the way. By then, whichever crisis is on the HUD
    /// opens.
    void ShowQuestDetailsWhenNoViewsAreBlocking(const Ref<StoryQuestInstance>& instance);
    void ShowStoryQuest();

    /// Null when there is none.
    Ref<StoryQuestInstance> crisisQuest;
    HashSet<int> completedPopupShownForStageIds;
    HashSet<int> startedPopupShownForQuestIds;
    bool isWaitingToShow = false;
    ObservationSet timerObservation;
    ObservationSet blockObservation;
};

} // namespace Pellory
