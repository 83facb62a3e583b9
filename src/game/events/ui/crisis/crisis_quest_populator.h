#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct RewardCollectingPacket;
class StoryQuestDisplaySetting;

/// A crisis on a picture of its own, in place of the screen that other quests have. Its argument is the id of the run.
class CrisisQuestPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CrisisQuestPopulator>& fields);

private:
    void RuntimeSetup(const ValueList& args) override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { timerObservation.Clear(); }

    void PopulateView();
    void OnCollect();
    void OnStoryQuestCompleted(const Ref<RewardCollectingPacket>& answer);

    Ref<StoryQuestDisplaySetting> crisisQuestDisplaySettings;
    int64_t instanceId = -1;
    ObservationSet timerObservation;
};

} // namespace Pellory
