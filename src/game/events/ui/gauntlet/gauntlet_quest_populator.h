#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class IGauntletQuestModel;
class StoryQuestStageModel;

/// The gauntlet that the player is in: its milestones, its days, and the tasks of one trials group.
class GauntletQuestPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<GauntletQuestPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

    void UpdateView();

    void OnDayClicked(int number, bool isStarted);
    void OnTrialsGroupClicked(int index);
    void OnOpenStats();
    void OnCollectTask(const Ref<StoryQuestStageModel>& task);
    void OnViewReward(const Ref<StoryQuestStageModel>& task);

    /// As of the view's last start.
    Ref<IGauntletQuestModel> model;
    ViewLayerPair heroDetailsPair;
    ViewLayerPair stageRewardsViewLayerPair;
    LocalizedString lockedDayErrorMessage{"Unlock these quests on day {0}!"};
};

} // namespace Pellory
