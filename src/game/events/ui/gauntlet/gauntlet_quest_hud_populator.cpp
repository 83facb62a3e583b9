#include "game/events/ui/gauntlet/gauntlet_quest_hud_populator.h"

#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/events/model/gauntlet/gauntlet_quest_reactive_model_manager.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

using Self = GauntletQuestHudPopulator;

void Self::Describe(Fields<Self>& fields) {
    fields.Inherit<OnEnableWidgetPopulator>().Add("gauntletQuestView", &Self::gauntletQuestViewLayerPair);
}

void Self::RuntimeInitialize() {
    AddCallback("on_show_gauntlet_quest", [this] { ViewManager::Instance().PresentView(gauntletQuestViewLayerPair); });
}

void Self::StartRuntimePopulating() {
    auto& gauntlets = GauntletQuestReactiveModelManager::Instance();
    gauntlets.Subscribe();
    KeepFilled(&Self::FollowModel, gauntlets.questStarted, gauntlets.questEnded);
    observations.Observe(UnfoldingStore::Instance().userUnfoldings, {this, &Self::UpdateView});
}

void Self::FollowModel() {
    modelObservation.Clear();
    if (const auto& model = GauntletQuestReactiveModelManager::Instance().Model())
        modelObservation.Observe(*model, {this, &Self::UpdateView});
    UpdateView();
}

void Self::UpdateView() {
    const Ref<GauntletQuestModel>& model = GauntletQuestReactiveModelManager::Instance().Model();
    widgetData["show_gauntlet_hud"] = model && model->IsStarted() && !model->IsCompleted() && !model->IsFailed() &&
                                      UnfoldingService::IsUnfolded(UnfoldingStep::STORY_QUEST);
    widgetData["quest_hud_icon"] = model ? model->HudIcon() : Value();
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(model ? model->TimeTracker() : nullptr);
    SetDirty();
}

} // namespace Pellory
