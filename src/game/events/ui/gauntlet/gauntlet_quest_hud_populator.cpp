/*
 * Fills the HUD button of the current gauntlet with its icon, timer and visibility. The manager
 * reports when a gauntlet starts or ends, and `SwitchToCurrentGauntlet` then moves the observers
 * to the new model. Changes of that model go through `UpdateView`, while a change of the
 * unfoldings only needs `PopulateHudVisibility`. Both end in `SetDirty`.
 */
#include "game/events/ui/gauntlet/gauntlet_quest_hud_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/events/ui/gauntlet/gauntlet_quest_reactive_model_manager.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void GauntletQuestHudPopulator::Describe(Fields<GauntletQuestHudPopulator>& fields) {
    // The registered name differs from the name of the member, so renaming one doesn't rename the
    // other.
    fields.Inherit<OnEnableWidgetPopulator>().Add("gauntletQuestView",
                                                  &GauntletQuestHudPopulator::gauntletQuestViewLayerPair);
}

void GauntletQuestHudPopulator::RuntimeInitialize() {
    AddCallback("on_show_gauntlet_quest", [this] { OnShowQuest(); });
}

void GauntletQuestHudPopulator::StartRuntimePopulating() {
    using Self = GauntletQuestHudPopulator;
    auto& gauntlets = GauntletQuestReactiveModelManager::Instance();
    // Makes the manager observe the quests and ask the server for changes.
    gauntlets.Subscribe();
    observations.Observe(gauntlets.QuestStarted(), {this, &Self::SwitchToCurrentGauntlet});
    observations.Observe(gauntlets.QuestEnded(), {this, &Self::OnQuestEnded});
    observations.Observe(UnfoldingStore::Instance().userUnfoldings, {this, &Self::PopulateHudVisibility});
    // The observers above report only later changes, so a gauntlet that is already running has to
    // be picked up here.
    SwitchToCurrentGauntlet();
}

void GauntletQuestHudPopulator::SwitchToCurrentGauntlet() {
    // Drops the observers of the previous gauntlet and its timer first. Otherwise they would add
    // up with each switch, and an old model could still overwrite the view.
    modelObservation.Clear();
    const Ref<IGauntletQuestModel> model = GauntletQuestReactiveModelManager::Instance().Model();
    // The model keeps this observer. With a `Ref` instead of a handle, they would keep each other alive.
    if (model)
        modelObservation.Observe(
            *model, {this, [this, gauntlet = Handle<IGauntletQuestModel>(model)] { UpdateView(gauntlet); }});
    if (model && model->TimeTracker())
        TimerObservations::ObserveState(modelObservation, *model->TimeTracker(),
                                        {this, &GauntletQuestHudPopulator::OnQuestTimerEnded});
    // Also runs without a model, which clears the icon and the timer and hides the button.
    UpdateView(model);
}

void GauntletQuestHudPopulator::UpdateView(const Ref<IGauntletQuestModel>& model) {
    widgetData["quest_hud_icon"] = model ? model->HudIcon() : Value();
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(model ? model->TimeTracker() : nullptr);
    PopulateHudVisibility();
}

void GauntletQuestHudPopulator::PopulateHudVisibility() {
    // Asks the manager for the model instead of taking the one given to `UpdateView`. That is why
    // `OnQuestTimerEnded` can pass null to clear the icon and the timer without hiding the button.
    const Ref<IGauntletQuestModel> model = GauntletQuestReactiveModelManager::Instance().Model();
    widgetData["show_gauntlet_hud"] = model && model->IsStarted() && !model->IsCompleted() && !model->IsFailed() &&
                                      UnfoldingService::IsUnfolded(UnfoldingStep::STORY_QUEST);
    SetDirty();
}

void GauntletQuestHudPopulator::OnQuestEnded() {
    // Stops the updates of the ended gauntlet, so that a late change of its model or timer can't
    // bring the button back. `SwitchToCurrentGauntlet` observes again when the next one starts.
    modelObservation.Clear();
    widgetData["show_gauntlet_hud"] = false;
    SetDirty();
}

/// Removes the icon and the timer when the time is up. The button itself stays until the server has sent the result of
/// the gauntlet.
void GauntletQuestHudPopulator::OnQuestTimerEnded(TimerState state) {
    if (state == TimerState::STATE_FINISHED)
        UpdateView(nullptr);
}

void GauntletQuestHudPopulator::OnShowQuest() {
    ViewManager::Instance().PresentView(gauntletQuestViewLayerPair);
}

const Registration gauntletQuestHudPopulator([](TypeRegistry& types) { types.Add<GauntletQuestHudPopulator>(); });

} // namespace Pellory
